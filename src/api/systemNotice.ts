import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface SystemNotice {
  id: Id
  /** HTML */
  content: string
  /** Epoch seconds, epoch milliseconds or a local date and time. */
  endTime?: string | number | Date
}

/** No data when there is no notice. */
export const getLastSystemNotice = () => post<SystemNotice | undefined>('systemNotice/getLast')
