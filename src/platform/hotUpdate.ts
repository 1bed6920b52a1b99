import { WebView } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { base64Of } from './nativeFiles'

/** iPhones look for a kept update in this folder only, whatever path they were told. */
const updates = 'ionic_built_snapshots'
const directory = Directory.LibraryNoCloud

/** Lives as long as the run does: set while the app runs from a folder that the phone didn't choose itself. */
const tryingKey = 'tryingUpdate'

let unpacked = ''

/** Unpacks a checked package beside the app that runs; nothing changes until `startUpdate`. */
export async function unpackUpdate(content: Record<string, Uint8Array<ArrayBuffer>>) {
  // What earlier updates have left is still being removed: a new folder would go with it. What can't be removed may stay.
  await settleUpdate().catch(() => undefined)
  const files = Object.entries(content).filter(([name]) => !name.endsWith('/'))
  if (!files.some(([name]) => name === 'index.html')) throw new Error('更新包里没有应用')
  if (files.some(([name]) => name.includes('..'))) throw new Error('更新包里有不安全的文件名')

  const folder = `${updates}/${Date.now()}`
  const write = async ([name, bytes]: (typeof files)[number]) => {
    const data = await base64Of(new Blob([bytes]))
    await Filesystem.writeFile({ path: `${folder}/${name}`, directory, data, recursive: true })
  }
  // One file makes its folder, then all go at once: two that make the same folder might fail.
  const oneOfEachFolder = new Map(files.map((file) => [file[0].replace(/[^/]*$/, ''), file]))
  for (const file of oneOfEachFolder.values()) await write(file)
  await Promise.all(files.map(write))

  const { uri } = await Filesystem.getUri({ path: folder, directory })
  unpacked = decodeURIComponent(uri.replace('file://', ''))
}

/** Starts the unpacked app, for this run: one that fails is gone with the next start. */
export async function startUpdate() {
  sessionStorage.setItem(tryingKey, unpacked)
  await WebView.setServerBasePath({ path: unpacked })
}

let settled: Promise<void> | undefined

/** The home page stands: an update that is being tried may stay. */
export const settleUpdate = () => (settled ??= settle())

async function settle() {
  const { path } = await WebView.getServerBasePath()
  if (!sessionStorage.getItem(tryingKey)) return removeAllBut(path)
  // An iPhone that was told to keep its own scripts would look for them among the updates, and never start again.
  if (path.includes(updates)) await WebView.persistServerBasePath()
}

/**
 * Waits for a run that the phone itself began from this folder. Until then the next one may begin from an older folder,
 * and an iPhone that misses it never starts again.
 */
async function removeAllBut(running: string) {
  const { files } = await Filesystem.readdir({ path: updates, directory }).catch(() => ({ files: [] }))
  // Android's path ends in "/", an iPhone's doesn't.
  const parts = running.split('/')
  for (const { name } of files) {
    if (!parts.includes(name)) await Filesystem.rmdir({ path: `${updates}/${name}`, directory, recursive: true })
  }
}
