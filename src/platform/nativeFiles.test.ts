// @vitest-environment happy-dom
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { readNativeBytes, writeNativeFile } from './nativeFiles'

test('a file written in pieces is the same file', async () => {
  const bytes = Uint8Array.from({ length: 2_000_003 }, (_, index) => (index * 7) % 251)
  const uri = await writeNativeFile(new File([bytes], '片段: 1.mp4'), 'uploads')
  expect(uri).toMatch(/片段_ 1\.mp4$/)
  const kept = await readNativeBytes(uri)
  expect(kept.length).toBe(bytes.length)
  expect(kept.every((byte, index) => byte === bytes[index])).toBe(true)
})

test('files of one name that are written at once stay apart', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(0)
  const uris = await Promise.all(['a', 'b'].map((text) => writeNativeFile(new File([text], '1.jpg'), 'uploads')))
  const kept = await Promise.all(uris.map(readNativeBytes))
  expect(kept.map((bytes) => new TextDecoder().decode(bytes))).toEqual(['a', 'b'])
})
