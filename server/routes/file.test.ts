/*
 * Tests uploading and the addresses that serve pictures and videos, over HTTP against a running
 * server. All tests share that server and one session, that of user 1. They send files through
 * upload, whose parsed answer holds the address of the stored file, and then read that address or
 * put it into other forms.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

let server: RunningServer
let authorization: string
beforeAll(async () => {
  server = await startServer({ quiet: true })
  authorization = `Bearer ${server.sessions.signIn(1).accessToken}`
})
afterAll(() => server.close())

/**
 * The headers leave out Content-Type, because fetch sets it itself together with the boundary of
 * the form.
 */
async function upload(name: string, content: BlobPart, path = 'file/upload/0') {
  const form = new FormData()
  form.append('file', new File([content], name))
  const headers = { Authorization: authorization }
  const response = await fetch(`${server.url}/app/v1/system/${path}`, { method: 'POST', headers, body: form })
  return response.json()
}

test('a stored video is served in ranges, whatever processing its address asks for', async () => {
  const { data: address } = await upload('展会.mp4', '0123456789')
  const read = async (range: string) => {
    const response = await fetch(`${address}?x-oss-process=image/watermark`, { headers: { Range: range } })
    return [response.status, response.headers.get('Content-Range'), await response.text()]
  }
  // The ten bytes are numbered 0 to 9 and a range includes both its ends, so 2-4 is three bytes.
  expect(await read('bytes=2-4')).toEqual([206, 'bytes 2-4/10', '234'])
  expect(await read('bytes=7-')).toEqual([206, 'bytes 7-9/10', '789'])
  // Without a start the number counts from the end: the last 2 of 10 are 8 and 9.
  expect(await read('bytes=-2')).toEqual([206, 'bytes 8-9/10', '89'])
  // Byte 10 is the first past the end, so there is nothing to send and the answer tells only the
  // size.
  expect(await read('bytes=10-')).toEqual([416, 'bytes */10', ''])
})

test('a drawing is never a page of this origin', async () => {
  const { data: address } = await upload(
    'a.svg',
    '<svg xmlns="http://www.w3.org/2000/svg"><script>alert(1)</script></svg>',
  )
  const { headers } = await fetch(address)
  expect(headers.get('Content-Disposition')).toMatch(/^attachment/)
  expect(headers.get('Content-Security-Policy')).toBe('sandbox')
})

test('pages, empty files and pictures over 20 MB are refused', async () => {
  for (const [name, content] of [
    ['page.html', '<script>'],
    ['empty.png', ''],
    ['large.png', new Uint8Array(20 * 1024 * 1024 + 1)],
  ] as const) {
    expect(await upload(name, content), name).toMatchObject({ success: false })
  }
  // The size refused for a picture, one byte over 20 MB, passes for a video, whose limit is
  // higher.
  expect(await upload('large.mp4', new Uint8Array(20 * 1024 * 1024 + 1))).toMatchObject({ success: true })
})

test('a picture on somebody’s own server is taken nowhere: it would tell who looks', async () => {
  // Fields that several of the forms need; the routes get them all, whether they use them or not.
  const words = { title: '返图', content: '光真好', name: '林小满', gender: 0 }
  const places: [path: string, form: (picture: string) => object][] = [
    ['user/updateUserInfo', (profilePictureUrl) => ({ ...words, profilePictureUrl })],
    ['user/updateUserInfo', (backgroundPictureUrl) => ({ ...words, backgroundPictureUrl })],
    ['article/pubArticle', (filePath) => ({ ...words, files: [{ filePath }] })],
    ['articleInteract/comment', (picture) => ({ articleId: 1, interactFiles: [picture] })],
    ['chatGroup/updateInfo', (groupAvatarUrl) => ({ id: 1, groupAvatarUrl })],
    ['groupon/draft', (picture) => ({ ...words, files: [picture] })],
    ['groupon/draft', (payTypeOne) => ({ ...words, payTypeOne })],
    ['feedbackInformation/insert', (picture) => ({ ...words, type: 1, fileUrl: JSON.stringify([picture]) })],
  ]
  const { data: own } = await upload('a.png', 'a')
  for (const [path, form] of places) {
    const send = async (picture: string) => (await call(server, path, form(picture), 1)).success
    // Each form goes out twice, alike but for the picture, so a refusal can only come from the
    // address. The foreign one has the path of a stored file, which a check of the path alone
    // would accept. The route's path stands in the array so that a failure names it.
    expect([path, await send('https://foreign.example/app/files/a.png'), await send(own)]).toEqual([path, false, true])
  }
})

test('picture names do not lead out of their folder', async () => {
  // The slash is encoded, so the name arrives as one segment. A plain ../ would be resolved by
  // fetch before anything was sent.
  const response = await fetch(`${server.url}/app/pictures/..%2Fvite.config.ts`)
  expect(response.status).toBe(404)
})
