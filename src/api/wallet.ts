import { post } from './client'

export const getWalletByUserId = () => post('wallet/getByUserId')
