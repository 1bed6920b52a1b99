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

/** The list after a change: what is there already isn't added again, and of several equal entries one goes. */
export function changed<Entry>(list: readonly Entry[], change: StoredChange<Entry>): Entry[] {
  const place = (entry: Entry) => list.findIndex((other) => JSON.stringify(other) === JSON.stringify(entry))
  if ('add' in change) return place(change.add) < 0 ? [...list, change.add] : [...list]
  const index = place(change.remove)
  return list.filter((_, at) => at !== index)
}

const inTurn = createQueue()

/**
 * Adds entries to the marks or vouchers of an order, or removes those that equal them, and answers the field's text as it
 * is then. The server takes the list whole, so what is on the screen is no base for it: the buyer or another admin may
 * have changed it since, and so may a change that is still on its way.
 */
export const changeStored = <Entry>({ read, write }: StoredField, ...changes: StoredChange<Entry>[]) =>
  inTurn(async (): Promise<{ isDone: boolean; text?: string }> => {
    try {
      const text = JSON.stringify(changes.reduce(changed, storedList<Entry>(await read())))
      await write(text)
      return { isDone: true, text }
    } catch (reason) {
      toastTimeout(reason)
      // It may have arrived, or others have filled the list: who doesn't see that sends it again.
      const field = quietly(read).then((value) => String(value ?? ''))
      return { isDone: false, text: await field.catch(() => undefined) }
    }
  })
