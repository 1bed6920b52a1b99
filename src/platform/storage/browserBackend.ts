import type { StorageBackend } from '.'

const storeName = 'entries'

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** The browser's own database: unlike its local storage it has room for years of chat. */
export async function browserBackend(name = 'pellu'): Promise<StorageBackend> {
  const opening = indexedDB.open(name, 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore(storeName)
  const database = await settled(opening)
  const entries = (mode: IDBTransactionMode) => database.transaction(storeName, mode).objectStore(storeName)

  return {
    async readAll() {
      const store = entries('readonly')
      const [keys, texts] = await Promise.all([settled(store.getAllKeys()), settled(store.getAll())])
      return keys.map((key, index) => [String(key), texts[index] as string])
    },
    write(changes) {
      const store = entries('readwrite')
      for (const [key, text] of changes) {
        if (text === null) store.delete(key)
        else store.put(text, key)
      }
      return new Promise((resolve, reject) => {
        store.transaction.oncomplete = () => resolve()
        store.transaction.onabort = () => reject(store.transaction.error)
      })
    },
  }
}
