import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'
import type { StorageBackend } from '.'

const folder = 'storage'
const directory = Directory.Data
const unfinished = '.new'

const fileOf = (key: string) => `${folder}/${encodeURIComponent(key)}`

/** One file a key in the app's private folder, replaced in one step so that a crash leaves the old or the new text. */
export async function phoneBackend(): Promise<StorageBackend> {
  await Filesystem.mkdir({ path: folder, directory, recursive: true }).catch(() => undefined)

  return {
    async readAll() {
      const { files } = await Filesystem.readdir({ path: folder, directory })
      const names = files.map((file) => file.name).filter((name) => !name.endsWith(unfinished))
      return Promise.all(
        names.map(async (name): Promise<[string, string]> => {
          const { data } = await Filesystem.readFile({ path: `${folder}/${name}`, directory, encoding: Encoding.UTF8 })
          return [decodeURIComponent(name), data as string]
        }),
      )
    },
    async write(changes) {
      for (const [key, text] of changes) {
        const path = fileOf(key)
        if (text === null) {
          await Filesystem.deleteFile({ path, directory }).catch(() => undefined)
          continue
        }
        await Filesystem.writeFile({ path: path + unfinished, directory, data: text, encoding: Encoding.UTF8 })
        await Filesystem.rename({ from: path + unfinished, to: path, directory, toDirectory: directory })
      }
    },
  }
}
