import { isOutage } from '@/api/reasonText'
import { createSending } from '@/hooks/createSending'
import { inTurnFor } from '@/utils/inTurnFor'
import type { Id } from '@/utils/sameId'
import { addPieces, hasStockArrived, type Stocked } from './stock'

export interface RecordStore<Row> {
  read: (id: Id) => Promise<Row>
  save: (row: Row) => Promise<unknown>
}

/** What has been typed into a record. */
export interface Change<Row> {
  /** As it stands in the fields, the stock among them. */
  fields: Partial<Row>
  /** Pieces that came or went by the typed stock. They are what counts. */
  pieces: number
}

interface Attempt<Row> {
  before: Row
  sent: Row
  pieces: number
  /** Pieces of the same change that earlier attempts had brought. */
  arrived: number
}

/**
 * Lays what has been typed over the newest record and sends it whole: pieces may have been sold since it was shown, and
 * others may have edited it. After a save without an answer the next one adds no piece a second time.
 */
export function createSaver<Row extends Stocked & { id: Id }>(store: RecordStore<Row>) {
  const attempts = new Map<string, Attempt<Row>>()
  const sending = createSending()

  /** Answers the record that went out. */
  async function sendNow(id: Id, { fields, pieces }: Change<Row>) {
    const key = String(id)
    const before = await store.read(id)
    const last = attempts.get(key)
    const hasArrived = last && hasStockArrived(last.before, last.sent, before)
    const arrived = last ? last.arrived + (hasArrived ? last.pieces : 0) : 0
    const missing = pieces - arrived
    const sent = addPieces({ ...before, ...fields, residue: before.residue }, missing)
    attempts.set(key, { before, sent, pieces: missing, arrived })
    await sending
      .send(() => store.save(sent))
      .catch((reason) => {
        // Refused, it has surely not arrived.
        if (!isOutage(reason)) attempts.set(key, { before, sent, pieces: 0, arrived })
        throw reason
      })
    attempts.delete(key)
    return sent
  }

  return {
    send: (id: Id, change: Change<Row>) => sending.run(() => inTurnFor(`goods ${id}`, () => sendNow(id, change))),
    sending,
    forget: (id: Id) => void attempts.delete(String(id)),
  }
}
