import type { Id } from '@/utils/sameId'
import { post } from './client'

/** One of the documents that `PolicyType` names. */
export const getOneSystemContentConfig = (type: Id) =>
  post<{ content?: string } | undefined>('systemContentConfig/getOne', undefined, [type])
