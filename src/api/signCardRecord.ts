import type { Id } from '@/utils/sameId'
import { post } from './client'

export const getCardCountSignCardRecord = (signId: Id) =>
  post<number>('signCardRecord/getCardCount', undefined, [signId])
/** The user's posts that count for the tasks. */
export const getRequireArticleCountSignCardRecord = () => post<number>('signCardRecord/getRequireArticleCount')
export const getCardSignCardRecord = (record: { signId: Id; signCardId: Id }) => post('signCardRecord/getCard', record)
/** `signData`: "2026-12-23 08:00:00" of the day to make up. */
export const supplementarySignSignCardRecord = (record: { signId: Id; signData: string }) =>
  post('signCardRecord/supplementarySign', record)
