import { quietly } from '@/api/quietly'
import { toastTimeout } from '@/api/reasonText'
import { createQueue } from '@/platform/createQueue'

/** The list that a record keeps in one field as JSON text. Anything else counts as an empty one, with a line in the log. */
export function storedList<Entry>(value: unknown, complaint = 'Not a stored list'): Entry[] {
  if (!value) return []
  if (Array.isArray(value)) return value
  try {
    const list: unknown = JSON.parse(String(value))
    if (Array.isArray(list)) return list
  } catch {
    // Said below.
  }
  console.warn(complaint, value)
  return []
}

interface StoredField {
  /** Asks the server for the record and answers the field as it is now. */
  read: () => Promise<unknown>
  write: (text: string) => Promise<unknown>
}

export type StoredChange<Entry> = { add: Entry } | { remove: Entry }

const isEqual = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** The list after a change: what is there already isn't added again, and of several equal entries one goes. */
export function changed<Entry>(list: readonly Entry[], change: StoredChange<Entry>): Entry[] {
  const place = (entry: Entry) => list.findIndex((other) => isEqual(other, entry))
  if ('add' in change) return place(change.add) < 0 ? [...list, change.add] : [...list]
  const index = place(change.remove)
  return list.filter((_, at) => at !== index)
}

const inTurn = createQueue()

const held = ({ read }: StoredField) =>
  quietly(read).then((value) => (typeof value === 'string' ? value : JSON.stringify(value ?? [])))

/** Answers the field's text as it is then. */
async function send<Entry>(field: StoredField, changes: StoredChange<Entry>[], isRepeat = false): Promise<string> {
  const wanted = changes.reduce(changed, storedList<Entry>(await field.read()))
  const text = JSON.stringify(wanted)
  await field.write(text)
  const now = await held(field).catch(() => text)
  const count = (list: readonly Entry[], entry: Entry) => list.filter((other) => isEqual(other, entry)).length
  const isLost = changes.some((change) => {
    const entry = 'add' in change ? change.add : change.remove
    return count(storedList<Entry>(now), entry) !== count(wanted, entry)
  })
  // Somebody else has read the list before this change, and written theirs after it.
  return isLost && !isRepeat ? send(field, changes, true) : now
}

/**
 * Adds entries to the marks or vouchers of an order, or removes those that equal them, and answers the field's text as it
 * is then. The server takes the list whole, so what is on the screen is no base for it: the buyer or another admin may
 * have changed it since, and so may a change that is still on its way.
 */
export const changeStored = <Entry>(field: StoredField, ...changes: StoredChange<Entry>[]) =>
  inTurn(async (): Promise<{ isDone: boolean; text?: string }> => {
    try {
      return { isDone: true, text: await send(field, changes) }
    } catch (reason) {
      toastTimeout(reason)
      // It may have arrived, or others have filled the list: who doesn't see that sends it again.
      return { isDone: false, text: await held(field).catch(() => undefined) }
    }
  })
