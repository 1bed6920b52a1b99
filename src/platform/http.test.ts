import { afterEach, expect, it, vi } from 'vitest'
import { http, transportCodes } from './http'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const call = () => http({ method: 'POST', url: 'https://example.com/app', body: {}, timeout: 10000 })

it('lets the browser keep no answer, whatever the server says of its files', async () => {
  const send = vi.fn(async () => Response.json({}))
  vi.stubGlobal('fetch', send)
  await call()
  expect(send).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ cache: 'no-store' }))
})

it('ends the wait in time, also where the network stack ignores that the call was given up', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const answer = expect(call()).rejects.toMatchObject({ errCode: transportCodes.timeout })
  await vi.advanceTimersByTimeAsync(10000)
  await answer
})

it.each([
  ['a browser', new TypeError('Failed to fetch'), transportCodes.interrupted],
  ['Android', Object.assign(new Error(), { code: 'UnknownHostException' }), transportCodes.interrupted],
  ['iOS', Object.assign(new Error(), { code: 'NSURLErrorDomain' }), transportCodes.interrupted],
  ['anything else', new Error('out of memory'), transportCodes.systemFailure],
])('tells a broken line from other failures: %s', async (_, failure, errCode) => {
  vi.stubGlobal('fetch', () => Promise.reject(failure))
  await expect(call()).rejects.toMatchObject({ errCode })
})
