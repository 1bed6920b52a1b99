import { expect, test } from 'vitest'
import { pictureSize } from './pictureSize'

/** The head of a photo of 4000 × 3000 px whose camera noted the given orientation. */
function photo(orientation: number, isLittleEndian: boolean) {
  const view = new DataView(new ArrayBuffer(60))
  view.setUint32(0, 0xffd8ffe1)
  view.setUint16(4, 34)
  view.setUint32(6, 0x45786966)
  view.setUint16(12, isLittleEndian ? 0x4949 : 0x4d4d)
  view.setUint32(16, 8, isLittleEndian)
  view.setUint16(20, 1, isLittleEndian)
  view.setUint16(22, 0x0112, isLittleEndian)
  view.setUint16(30, orientation, isLittleEndian)
  view.setUint32(38, 0xffc00011)
  view.setUint16(43, 3000)
  view.setUint16(45, 4000)
  return new Uint8Array(view.buffer)
}

test('a photo has the size at which it is shown, however the phone was held', () => {
  const lying = { width: 4000, height: 3000 }
  const upright = { width: 3000, height: 4000 }
  const seen = [1, 3, 6, 8].map((orientation) => pictureSize(photo(orientation, orientation !== 8)))
  expect(seen).toEqual([lying, lying, upright, upright])
  expect(pictureSize(photo(1, true).subarray(0, 40))).toBeUndefined()
})

test('a photo has one orientation, however many are noted', () => {
  const [upright, lying] = [photo(6, true), photo(1, true)]
  const notes = (head: Uint8Array) => head.subarray(2, 38)
  const twice = new Uint8Array([...lying.subarray(0, 2), ...notes(lying), ...notes(upright), ...lying.subarray(38)])
  expect(pictureSize(twice)).toEqual({ width: 4000, height: 3000 })
})
