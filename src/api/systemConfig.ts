import { post } from './client'

/** Who may collect the money: 0 only the seller by own codes, 1 only the platform, 2 either. */
export interface SystemConfig {
  /** Group-buys and stores. */
  grouponCollectionType?: number
  boothCollectionType?: number
}

export const getSystemConfig = () => post<SystemConfig>('systemConfig/get')
