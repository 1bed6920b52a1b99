import { afterAll, beforeAll, expect, test } from 'vitest'
import { verifyPackage } from '../../src/platform/packageSignature'
import { packagePublicKey } from '../devKeys'
import { startServer, type RunningServer } from '../index'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

test.each([
  ['pellu-1.3.0.wgt', true],
  ['pellu-forged.wgt', false],
  ['pellu-1.3.0.apk', false],
])('the app takes %s for signed: %s', async (name, isSigned) => {
  const url = `${server.url}/app/packages/${name}`
  const answer = await fetch(url)
  const content = await answer.arrayBuffer()
  expect(Number(answer.headers.get('Content-Length'))).toBe(content.byteLength)
  const signature = answer.headers.get('X-Package-Signature') ?? undefined
  const check = verifyPackage(content, { url, signature }, packagePublicKey)
  await (isSigned ? check : expect(check).rejects.toThrow())
})
