import { Directory, Filesystem } from '@capacitor/filesystem'

/** Small enough for the way into the shell, and a multiple of 3 so that the pieces of base64 fit together. */
const pieceSize = 3 * 256 * 1024

/** Writes a file into the phone's cache, piece by piece so that a long video never stands in memory whole. */
export async function writeNativeFile(file: File, folder: string): Promise<string> {
  const path = `${folder}/${Date.now()}-${file.name.replace(/[\\/:*?"<>|]/g, '_')}`
  const directory = Directory.Cache
  const { uri } = await Filesystem.writeFile({ path, directory, data: '', recursive: true })
  for (let start = 0; start < file.size; start += pieceSize) {
    const data = await base64Of(file.slice(start, start + pieceSize))
    await Filesystem.appendFile({ path, directory, data })
  }
  return uri
}

function base64Of(content: Blob): Promise<string> {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}
