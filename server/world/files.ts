import { table } from '../core/table'

/** An upload, kept in memory. The id is its name below /app/files/. */
interface StoredFile {
  id: string
  userId: number
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export const files = table<StoredFile>('files')

const pictures = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  gif: 'image/gif',
  bmp: 'image/bmp',
  svg: 'image/svg+xml',
  ico: 'image/x-icon',
  heic: 'image/heic',
  heif: 'image/heif',
  avif: 'image/avif',
}
const videos = { mp4: 'video/mp4', m4v: 'video/mp4', mov: 'video/quicktime', webm: 'video/webm', '3gp': 'video/3gpp' }

/** By extension; a type that the sender claims is not believed. */
export const mediaTypes: Record<string, string | undefined> = { ...pictures, ...videos }

export const extensionOf = (name: string) => /\.(\w+)$/.exec(name)?.[1]?.toLowerCase() ?? ''
