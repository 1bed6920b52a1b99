import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { fileOf, registerFile } from '@/platform/files'
import { withoutPlace } from '@/platform/place'
import { box, film, home, namesPlace, photo, segment } from './support/camera'

async function clean(content: Buffer) {
  const picked = registerFile(new File([new Uint8Array(content)], '返图.jpg', { type: 'image/jpeg' }))
  const { path, name, size } = await withoutPlace(picked)
  expect([name, size, fileOf(path)!.type]).toEqual(['返图.jpg', content.length, 'image/jpeg'])
  return Buffer.from(await fileOf(path)!.arrayBuffer())
}

const pixels = (content: Buffer) => sharp(content).autoOrient().raw().toBuffer()

/** The same notes, read the other way round. */
const bigEndian = (turn: number) =>
  Buffer.concat([
    Buffer.from('Exif\0\0MM\0\x2a\0\0\0\x08\0\x02', 'latin1'),
    Buffer.from([0x01, 0x0e, 0, 2, 0, 0, 0, 8, 0, 0, 0, 38, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, turn, 0, 0, 0, 0, 0, 0]),
    Buffer.from(`${home}\0`),
  ])

const startsWith =
  (...notes: Buffer[]) =>
  async () => {
    const plain = await sharp(await photo())
      .jpeg()
      .toBuffer()
    return Buffer.concat([plain.subarray(0, 2), ...notes, plain.subarray(2)])
  }
const further = [
  segment(0xe1, `http://ns.adobe.com/xap/1.0/\0${home}`),
  Buffer.from([0xff, 0xff]),
  ...Array.from({ length: 6 }, () => segment(0xe1, `http://ns.adobe.com/xmp/extension/\0${home.repeat(9000)}`)),
  segment(0xed, `Photoshop 3.0\0${home}`),
]

test.each<[string, () => Promise<Buffer>, turn: number | undefined]>([
  ['a camera', photo, 6],
  ['another one, with longer notes', startsWith(segment(0xe1, bigEndian(8)), ...further), 8],
  ['an editor', startsWith(...further), undefined],
  ['a phone, with a second picture and a film', async () => Buffer.concat([await photo(), await photo(), film()]), 6],
])('a photo of %s tells no place, and stands and looks as before', async (_, take, turn) => {
  const content = await take()
  expect(namesPlace(content)).toBe(true)
  const sent = await clean(content)
  expect(namesPlace(sent)).toBe(false)
  const { orientation, icc } = await sharp(sent).metadata()
  expect(orientation).toBe(turn)
  expect(icc).toEqual((await sharp(content).metadata()).icc)
  expect(await pixels(sent)).toEqual(await pixels(content))
})

const megabyte = 1024 * 1024
const words = '+31.2304+121.4737/'

test('a film loses the places in its description, and is not read for it', async () => {
  const described = film()
  expect(namesPlace(described)).toBe(true)
  const scenes = box('mdat', Buffer.alloc(30 * megabyte, words))
  const content = Buffer.concat([described.subarray(0, 32), scenes, described.subarray(32)])

  const picked = registerFile(new File([new Uint8Array(content)], '返场.mp4'))
  const reading = vi.spyOn(Blob.prototype, 'arrayBuffer')
  const { path } = await withoutPlace(picked)
  const pieces = await Promise.all(reading.mock.results.map(({ value }) => value as Promise<ArrayBuffer>))
  reading.mockRestore()
  expect(pieces.reduce((sum, { byteLength }) => sum + byteLength, 0)).toBeLessThan(10_000)

  const sent = Buffer.from(await fileOf(path)!.arrayBuffer())
  const end = 32 + scenes.length
  expect(sent.subarray(32, end).equals(scenes)).toBe(true)
  expect(namesPlace(Buffer.concat([sent.subarray(0, 32), sent.subarray(end)]))).toBe(false)
  expect(sent.includes('+00.0000+000.0000/')).toBe(true)
})

test('a long description is read piece by piece, and no place slips through between two', async () => {
  for (const before of [0, 10, 17, 18, 250, 262, 273, 280]) {
    const tables = Buffer.alloc(4 * megabyte - before - 8)
    const sent = await clean(box('moov', tables, words, Buffer.alloc(megabyte)))
    expect(sent.includes('+00.0000+000.0000/'), `${before}`).toBe(true)
  }
})

test('what can’t be read through goes as it is', async () => {
  const content = await photo()
  const picture = content.indexOf(Buffer.from([0xff, 0xda]))
  for (let length = 0; length < picture; length += 7) {
    const cut = content.subarray(0, length)
    expect((await clean(cut)).equals(cut), `${length}`).toBe(true)
  }
})
