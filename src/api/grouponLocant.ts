import type { Id } from '@/utils/sameId'
import { post } from './client'

/** How many position cards the reader has got in a group-buy. */
export const countNumGrouponLocant = (query: { grouponId: Id }) => post<number>('grouponLocant/countNum', query)
