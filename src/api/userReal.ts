import { post } from './client'

export const faceVerifyFailUserReal = (check: { certifyId?: string }) => post('userReal/faceVerifyFail', check)
