import type { Db } from '../core'
import { openRequests } from './placeLog'

/** Whoever belongs to a society waits at no other door. */
export function closeRequests(town: { db: Db }, userId: number) {
  for (const request of openRequests(town, userId)) request.isAnswered = true
}
