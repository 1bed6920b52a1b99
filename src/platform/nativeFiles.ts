import { Directory, Filesystem } from '@capacitor/filesystem'
import { platformName } from './device'
import type { DocumentRoot, FolderEntry } from './documents'
import type { DownloadRequest } from './transfer'

/** Small enough for the way into the shell, and a multiple of 3 so that the pieces of base64 fit together. */
const pieceSize = 3 * 256 * 1024

/** Hands the shell a copy of a file, in the phone's cache, for as long as it is used. */
export async function lendFile<Result>(
  file: File,
  folder: string,
  use: (uri: string) => Promise<Result>,
  onCopied?: (bytes: number) => void,
): Promise<Result> {
  const uri = await writeNativeFile(file, folder, onCopied)
  try {
    return await use(uri)
  } finally {
    await removeNativeFile(uri).catch(() => undefined)
  }
}

/** Photos of one name may start in the same millisecond, and would be written into one file. */
let written = 0

/** Writes a file into the phone's cache, piece by piece so that a long video never stands in memory whole. */
export async function writeNativeFile(file: File, folder: string, onCopied?: (bytes: number) => void): Promise<string> {
  const path = `${folder}/${Date.now()}-${++written}-${file.name.replace(/[\\/:*?"<>|]/g, '_')}`
  const directory = Directory.Cache
  const pieceAt = (start: number) => base64Of(file.slice(start, start + pieceSize))
  const { uri } = await Filesystem.writeFile({ path, directory, data: await pieceAt(0), recursive: true })
  for (let start = pieceSize; start < file.size; start += pieceSize) {
    onCopied?.(start)
    await Filesystem.appendFile({ path, directory, data: await pieceAt(start) })
  }
  return uri
}

export function base64Of(content: Blob): Promise<string> {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

/** Documents go where the user finds them: Android's public documents, or the folder that iOS lets the app share from. */
export function folderOf({ keep }: Pick<DownloadRequest, 'keep'>) {
  if (keep.as === 'package') return { directory: Directory.Cache, folder: 'updates' }
  return platformName() === 'android'
    ? { directory: Directory.Documents, folder: keep.folder }
    : { directory: Directory.Library, folder: 'downloads' }
}

/** Android 11 and 12 ask before the app reads public documents by their full address, but not by their folder. */
export function placeOf(path: string) {
  const [, inDocuments] = /^file:\/\/\/storage\/.*?\/Documents\/(.*)/.exec(path) ?? []
  return inDocuments ? { path: decodeURIComponent(inDocuments), directory: Directory.Documents } : { path }
}

export async function readNativeBytes(path: string): Promise<Uint8Array<ArrayBuffer>> {
  const { data } = await Filesystem.readFile(placeOf(path))
  return Uint8Array.from(atob(data as string), (character) => character.charCodeAt(0))
}

export const removeNativeFile = (path: string) => Filesystem.deleteFile(placeOf(path))

const roots = {
  downloads: { directory: Directory.Library, folder: 'downloads' },
  documents: { directory: Directory.Documents, folder: '' },
  private: { directory: Directory.LibraryNoCloud, folder: '' },
}

export async function listNativeFolder(root: DocumentRoot, path: string): Promise<FolderEntry[]> {
  const { directory, folder } = roots[root]
  const { files } = await Filesystem.readdir({ directory, path: [folder, path].filter(Boolean).join('/') })
  return files.map(({ name, uri, size, mtime, type }) => ({
    name,
    path: uri,
    size,
    modified: mtime,
    folder: type === 'directory',
  }))
}
