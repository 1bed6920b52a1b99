/** The list that a record keeps in one field as JSON text. Anything else counts as an empty one. */
export function storedList<Entry>(value: unknown): Entry[] {
  if (Array.isArray(value)) return value
  try {
    const list: unknown = JSON.parse(String(value))
    return Array.isArray(list) ? list : []
  } catch {
    return []
  }
}

interface StoredField {
  /** Asks the server for the record and answers the field as it is now. */
  read: () => Promise<unknown>
  write: (text: string) => Promise<unknown>
}

let lastChange: Promise<unknown> = Promise.resolve()

/**
 * Adds an entry to the marks or vouchers of an order, or removes one that equals it, and answers the field's new text.
 * The server takes the list whole, so what is on the screen is no base for it: the buyer or another admin may have
 * changed it since, and so may a change that is still on its way.
 */
export function changeStored<Entry>({ read, write }: StoredField, change: { add: Entry } | { remove: Entry }) {
  const result = lastChange.then(async () => {
    const list = storedList<Entry>(await read())
    const text = JSON.stringify('add' in change ? [...list, change.add] : without(list, change.remove))
    await write(text)
    return text
  })
  lastChange = result.catch(() => {})
  return result
}

/** Of several equal entries one goes. */
function without<Entry>(list: Entry[], entry: Entry) {
  const index = list.findIndex((other) => JSON.stringify(other) === JSON.stringify(entry))
  return list.filter((_, at) => at !== index)
}
