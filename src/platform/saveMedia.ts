import { nativePlugin } from './nativePlugin'

interface AlbumPlugin {
  /** Adds a file of the app's own folders to the photo album. */
  save(options: { uri: string }): Promise<void>
}

const native = /* @__PURE__ */ nativePlugin<AlbumPlugin>('PelluAlbum')

export async function saveMedia(source: File | string): Promise<void> {
  const file = source instanceof File ? source : await fetchFile(source)
  if (__PHONE__) {
    const { lendFile } = await import('./nativeFiles')
    await lendFile(file, 'album', (uri) => native.call('save', { uri }))
  } else offerFile(file)
}

/** The file behind an address of the net, with the extension of its kind. */
export async function fetchFile(address: string) {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`下载失败，状态码：${answer.status}`)
  const content = await answer.blob()
  const extension = content.type.split('/')[1]?.replace('jpeg', 'jpg').replace(/\W.*/, '') ?? 'jpg'
  return new File([content], `pellu-${Date.now()}.${extension}`, { type: content.type })
}

/** A browser has no album: the file goes where its downloads go. */
export function offerFile(file: File) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60000)
}
