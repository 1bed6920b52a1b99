import type { StorageBackend } from '.'

const storeName = 'entries'

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

function openDatabase(name: string) {
  const opening = indexedDB.open(name, 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore(storeName)
  return settled(opening)
}

/** The browser's own database: unlike its local storage it has room for years of chat. */
export async function browserBackend(name = 'pellu'): Promise<StorageBackend> {
  let database = await openDatabase(name)
  const begin = (mode: IDBTransactionMode) => database.transaction(storeName, mode).objectStore(storeName)

  /** Browsers close the connection of a tab in the background and leave it to the app to notice. */
  async function entries(mode: IDBTransactionMode) {
    try {
      return begin(mode)
    } catch {
      database = await openDatabase(name)
      return begin(mode)
    }
  }

  return {
    async readAll() {
      const store = await entries('readonly')
      const [keys, texts] = await Promise.all([settled(store.getAllKeys()), settled(store.getAll())])
      return keys.map((key, index) => [String(key), texts[index] as string])
    },
    read: async (key) => settled((await entries('readonly')).get(key)),
    async write(changes) {
      const store = await entries('readwrite')
      for (const [key, text] of changes) {
        if (text === null) store.delete(key)
        else store.put(text, key)
      }
      // Left to end by itself, the transaction first waits for its answers: a page that goes meanwhile takes it along.
      store.transaction.commit()
      return new Promise((resolve, reject) => {
        store.transaction.oncomplete = () => resolve()
        store.transaction.onabort = () => reject(store.transaction.error)
      })
    },
  }
}
