import { createQueue } from '@/platform/createQueue'

const queues = new Map<string, ReturnType<typeof createQueue>>()

/**
 * For what reads a record, changes it and sends it whole: one after the other, also where the page of the first was left.
 * Else the later one brings back what the earlier has changed.
 */
export function inTurnFor<Result>(record: string, work: () => Promise<Result>): Promise<Result> {
  const inTurn = queues.get(record) ?? createQueue()
  queues.set(record, inTurn)
  return inTurn(work)
}

/** Once all that is under way by now has ended, for a list of records whose names begin like this. */
export const turnsOf = (kind: string) =>
  Promise.all([...queues].map(([record, inTurn]) => record.startsWith(kind) && inTurn(() => undefined)))
