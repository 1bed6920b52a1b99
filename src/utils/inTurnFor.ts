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
