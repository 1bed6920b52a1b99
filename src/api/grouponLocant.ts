import type { Id } from '@/utils/sameId'
import { post } from './client'

/** How many position cards the reader has got in a group-buy; with `status` 0 those that are left. */
export const countNumGrouponLocant = (query: { grouponId: Id; status?: 0; valid?: 1 }) =>
  post<number>('grouponLocant/countNum', query)
