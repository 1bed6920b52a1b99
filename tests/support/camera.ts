import { readFileSync } from 'node:fs'
import sharp from 'sharp'

function number(value: number) {
  const bytes = Buffer.alloc(4)
  bytes.writeInt32BE(value)
  return bytes
}

/** In every kind of note that a camera writes, beside the numbers. */
export const home = 'My home'

/** The latitude as photos count it, 31° 13', and as films do. */
const latitudes = [Buffer.from('1f000000010000000d00000001000000', 'hex'), number(31.2304 * 65536)]

/** Tells where it was taken. */
export const namesPlace = (content: Buffer) =>
  content.includes(home) ||
  latitudes.some((latitude) => content.includes(latitude)) ||
  /[+-]\d*[1-9]\d*\.\d+[+-]/.test(content.toString('latin1'))

/** Lies on its side and stands upright once turned: 60 x 90, red above blue. */
export async function photo() {
  const half = { create: { width: 45, height: 60, channels: 3, background: '#00f' } } as const
  return sharp({ create: { ...half.create, width: 90, background: '#f00' } })
    .composite([{ input: half, left: 45, top: 0 }])
    .jpeg({ chromaSubsampling: '4:4:4' })
    .withExif({
      IFD0: { ImageDescription: home },
      IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 0/1', GPSLongitudeRef: 'E', GPSLongitude: '121/1 28/1 0/1' },
    })
    .withMetadata({ orientation: 6 })
    .toBuffer()
}

/** A segment of a JPEG. */
export function segment(marker: number, content: string | Buffer) {
  const head = Buffer.from([0xff, marker, 0, 0])
  head.writeUInt16BE(Buffer.byteLength(content, 'latin1') + 2, 2)
  return Buffer.concat([head, Buffer.from(content as string, 'latin1')])
}

/** A box of a film. */
export function box(name: string, ...content: (string | Buffer)[]) {
  const parts = content.map((part) => Buffer.from(part as string, 'latin1'))
  const head = Buffer.alloc(8)
  head.writeUInt32BE(8 + parts.reduce((sum, { length }) => sum + length, 0))
  head.write(name, 4, 'latin1')
  return Buffer.concat([head, ...parts])
}

/** The place as each kind of phone writes it. */
const places = () => {
  const key = 'com.apple.quicktime.location.ISO6709'
  const empty = number(0)
  return [
    box(
      'udta',
      box('\xa9xyz', '\0\x12\x15\xc7+31.2304+121.4737/'),
      box(
        'loci',
        empty,
        '\x15\xc7',
        home,
        '\0\0',
        number(121.4737 * 65536),
        number(31.2304 * 65536),
        empty,
        'earth\0\0',
      ),
    ),
    box(
      'meta',
      box('hdlr', empty, empty, 'mdta', Buffer.alloc(13)),
      box('keys', empty, number(1), box('mdta', key)),
      box('ilst', box('\0\0\0\x01', box('data', number(1), empty, '+31.2304+121.4737+004.000/'))),
    ),
  ]
}

/** Plays for six seconds. As in a camera's film, what describes it comes last. */
export function film() {
  const content = readFileSync(new URL('../../server/pictures/video-01.mp4', import.meta.url))
  const start = content.indexOf('moov') - 4
  const description = content.subarray(start + 8, start + content.readUInt32BE(start))
  const rest = Buffer.from(content)
  rest.write('free', start + 4)
  return Buffer.concat([rest, box('moov', description, ...places())])
}
