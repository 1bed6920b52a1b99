import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'
import { platformName } from '../device'
import { parseJson } from '../http'
import type { StorageBackend } from '.'

const folder = 'storage'
/** An iPhone's backup leaves it out. On Android it is the same folder as `Data`. */
const directory = Directory.LibraryNoCloud
const unfinished = '.new'

const pathOf = (name: string) => `${folder}/${name}`

const namesIn = async (place: Directory) =>
  (await Filesystem.readdir({ path: folder, directory: place })).files.map((file) => file.name)

const read = async (name: string) =>
  (await Filesystem.readFile({ path: pathOf(name), directory, encoding: Encoding.UTF8 })).data as string

const move = (from: string, to: string, place = directory) =>
  Filesystem.rename({ from: pathOf(from), to: pathOf(to), directory: place, toDirectory: directory })

/** Earlier versions of the app kept everything where an iPhone's backup takes it along. */
async function leaveBackup() {
  for (const name of await namesIn(Directory.Data).catch(() => [])) await move(name, name, Directory.Data)
}

/** An iPhone refuses to read a text that ends within a letter. */
const isWhole = (name: string) =>
  read(name).then(
    (text) => parseJson(text) !== undefined,
    () => false,
  )

/** The phone first deletes what is replaced: if it died then, the new text stands alone. */
async function finishReplacing(names: string[]) {
  const whole = names.filter((name) => !name.endsWith(unfinished))
  for (const name of names) {
    const key = name.slice(0, -unfinished.length)
    if (!name.endsWith(unfinished) || whole.includes(key) || !(await isWhole(name))) continue
    await move(name, key)
    whole.push(key)
  }
  return whole
}

/** One file a key in the app's private folder, replaced so that a crash leaves the old or the new text. */
export async function phoneBackend(): Promise<StorageBackend> {
  await Filesystem.mkdir({ path: folder, directory, recursive: true }).catch(() => undefined)
  if (platformName() === 'ios') await leaveBackup()

  return {
    async readAll() {
      const names = await finishReplacing(await namesIn(directory))
      return Promise.all(
        names.map(async (name): Promise<[string, string]> => [decodeURIComponent(name), await read(name)]),
      )
    },
    async write(changes) {
      for (const [key, text] of changes) {
        const name = encodeURIComponent(key)
        if (text === null) {
          // The unfinished one first: alone it would count.
          for (const path of [pathOf(name + unfinished), pathOf(name)])
            await Filesystem.deleteFile({ path, directory }).catch(() => undefined)
          continue
        }
        await Filesystem.writeFile({
          path: pathOf(name + unfinished),
          directory,
          data: text,
          encoding: Encoding.UTF8,
        })
        await move(name + unfinished, name)
      }
    },
  }
}
