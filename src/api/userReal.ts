import { post } from './client'

/** What somebody says of themselves. */
export interface RealNameRecord {
  realName: string
  idCard: string
  /** A place in `certificateTypes`. */
  certifyType: number
}

/** The answer is the id of the face check that follows. */
export const initFaceVerifyUserReal = (record: RealNameRecord & { metaInfo: unknown }) =>
  post<string | null>('userReal/initFaceVerify', record)
/** Ends the face check of that id, or without one whichever is unfinished. */
export const faceVerifyFailUserReal = (check: { certifyId?: string }) => post('userReal/faceVerifyFail', check)
/** `certifyPic` is the JSON text of both photos' addresses, the front first. */
export const specialVerifyUserReal = (record: RealNameRecord & { certifyPic: string }) =>
  post('userReal/specialVerify', record)
