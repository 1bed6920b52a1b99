import { post } from './client'

export interface SystemUpdateRecord {
  /** Numbers joined by points: "1.2.39". */
  version?: string
  androidUrl?: string
  iosUrl?: string
  /** HTML or plain text. */
  content?: string
  forceUpdate?: number | string | boolean
}

export const getLastSystemUpdateRecord = () => post<SystemUpdateRecord | undefined>('systemUpdateRecord/getLast')
