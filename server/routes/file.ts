/*
 * Takes in uploaded pictures and videos and serves them again, next to the pictures that lie in a
 * folder of the server. upload keeps the bytes in the files table under a random name, whose
 * extension decides the media type, and /app/files answers from that table. /app/pictures reads
 * from disk through sendPicture, which also answers requests for the frame of a video on both
 * addresses.
 */
import { randomBytes } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import type { OriginFile } from '../../src/api/file'
import { anyone, ok, refuse, route, signedIn, text, type Call } from '../core'
import { attachment, sendBytes } from '../core/bytes'
import { extensionOf, files, mediaTypes } from '../world/files'

const megabyte = 1024 * 1024

async function upload({ user, body, db }: Pick<Call<string, typeof signedIn>, 'user' | 'body' | 'db'>) {
  const { file } = body
  // The field may also be missing or plain text, since a form can hold either.
  if (!(file instanceof File)) return refuse('请选择要上传的文件')
  const extension = extensionOf(file.name)
  const type = mediaTypes[extension]
  if (!type || !file.size) return refuse('不支持的文件类型')
  const isVideo = type.startsWith('video/')
  // The limit itself is allowed: a picture of 20 * 1024 * 1024 = 20971520 bytes passes, one byte
  // more does not.
  if (file.size > (isVideo ? 100 : 20) * megabyte) return refuse(isVideo ? '视频不能超过100M' : '图片不能超过20M')
  // Two uploads of the same name get different addresses; only the extension of the sender's name
  // is kept.
  const id = `${randomBytes(12).toString('hex')}.${extension}`
  db(files).add({ id, type, userId: user.id, bytes: new Uint8Array(await file.arrayBuffer()) })
  return ok<string>(`/app/files/${id}`, '上传成功')
}

route('file/upload', signedIn, upload)
route('file/upload/:folder', signedIn, upload)

/** Uploads are kept as they came, so the full-size picture is the file itself. */
route('file/selectOriginFile', anyone, ({ body, db }) => {
  // Drops the query, so an address that asks for picture processing still leads to the stored
  // file.
  const address = text(body.fileGzipPath, { name: '文件地址', most: 2000 }).split('?')[0] ?? ''
  const name = /\/app\/files\/([^/]+)$/.exec(address)?.[1]
  // An address with a file name is looked up in the table; one under /app/pictures/ is accepted
  // without a look at the disk.
  const known = name ? db(files).find(name) : address.includes('/app/pictures/')
  return known ? ok<OriginFile>(address) : refuse('文件不存在')
})

route(
  '/app/files/:name',
  anyone,
  ({ params, query, request, db }) => {
    const file = db(files).find(params.name)
    if (!file) return notFound()
    // Has to come before the bytes are sent, as the caller wants a picture and would get a video.
    if (asksForFrame(query)) return sendPicture(request, videoFrame)
    // A drawing may carry script: it is shown in pictures, but never opens as a page of this origin.
    const guard = file.type === 'image/svg+xml' ? { 'Content-Disposition': attachment(file.id) } : undefined
    return sendBytes(request, file.bytes, file.type, { 'Content-Security-Policy': 'sandbox', ...cached, ...guard })
  },
  { method: 'GET' },
)

route(
  '/app/pictures/:name',
  anyone,
  ({ params, query, request }) => sendPicture(request, asksForFrame(query) ? videoFrame : params.name),
  { method: 'GET' },
)

/** Of the storage's picture processing only the frame of a video changes the kind of answer. */
const asksForFrame = (query: Record<string, string>) => query['x-oss-process']?.startsWith('video/snapshot') ?? false
/**
 * The one picture sent for every request for a frame; nothing is cut from the video itself.
 */
const videoFrame = 'post-01.webp'

/**
 * One day in seconds. An upload gets a new name each time, so a cached answer does not hide newer
 * content.
 */
const cached = { 'Cache-Control': 'public, max-age=86400' }
const notFound = () => new Response('Not found', { status: 404 })

async function sendPicture(request: Request, name: string) {
  const type = mediaTypes[extensionOf(name)]
  // Allows letters, digits, underscores and hyphens around a single dot. A name such as
  // ../vite.config.ts has a slash and fails, so the path below stays within the pictures folder.
  if (!type || !/^[\w-]+\.\w+$/.test(name)) return notFound()
  // A file that cannot be read becomes undefined and ends as 404 instead of an error.
  const bytes = await readFile(new URL(`../pictures/${name}`, import.meta.url)).catch(() => undefined)
  return bytes ? sendBytes(request, new Uint8Array(bytes), type, cached) : notFound()
}
