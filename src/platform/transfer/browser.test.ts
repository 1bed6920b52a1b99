// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { registerFile } from '../files'
import { upload } from './browser'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A line that sends a piece every 40 s, and breaks off a call at its time-out, counted from the beginning as browsers do. */
class SlowCall {
  timeout = 0
  status = 200
  responseText = 'stored'
  upload: { onprogress?: (state: object) => void } = {}
  onload = () => {}
  ontimeout = () => {}
  open() {}
  setRequestHeader() {}
  async send() {
    for (let piece = 1; piece <= pieces; piece++) {
      await vi.advanceTimersByTimeAsync(40_000)
      if (performance.now() - begun > this.timeout) return this.ontimeout()
      this.upload.onprogress?.({ loaded: piece, total: 5, lengthComputable: true })
    }
    this.onload()
  }
}
let begun = 0
let pieces = 0

test('a slow upload arrives: only silence ends it', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', SlowCall)
  begun = performance.now()
  pieces = 5
  const { path } = registerFile(new Blob(['a photo']), 'photo.jpg')
  const request = { url: 'https://files.example.com', path, name: 'file' }
  expect(await upload({ ...request, timeout: 60_000 })).toEqual({ status: 200, text: 'stored' })
  await expect(upload({ ...request, timeout: 30_000 })).rejects.toMatchObject({ errMsg: '请求超时' })
})
