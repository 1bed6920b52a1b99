import { beforeAll, expect, test } from 'vitest'
import { verifyPackage } from './packageSignature'

const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
const content = new TextEncoder().encode('the new scripts')
const url = 'https://files.example.com/app.wgt'
let publicKey: string
let signature: string

beforeAll(async () => {
  const pair = await crypto.subtle.generateKey(algorithm, true, ['sign', 'verify'])
  publicKey = JSON.stringify(await crypto.subtle.exportKey('jwk', pair.publicKey))
  signature = btoa(
    String.fromCharCode(...new Uint8Array(await crypto.subtle.sign(algorithm, pair.privateKey, content))),
  )
})

test('takes a package that our own key signed, over a safe line or from this machine', async () => {
  await expect(verifyPackage(content, { url, signature }, publicKey)).resolves.toBeUndefined()
  const local = { url: 'http://localhost:5173/app.wgt', signature }
  await expect(verifyPackage(content, local, publicKey)).resolves.toBeUndefined()
})

test('refuses every other package', async () => {
  const changed = new TextEncoder().encode('somebody else’s scripts')
  await expect(verifyPackage(changed, { url, signature }, publicKey)).rejects.toThrow('签名不正确')
  await expect(verifyPackage(content, { url }, publicKey)).rejects.toThrow('没有签名')
  await expect(verifyPackage(content, { url, signature })).rejects.toThrow('没有签名')
  await expect(verifyPackage(content, undefined, publicKey)).rejects.toThrow('来源不明')
  for (const address of ['http://files.example.com/app.wgt', 'http://localhost.example.com/app.wgt']) {
    await expect(verifyPackage(content, { url: address, signature }, publicKey)).rejects.toThrow('地址不安全')
  }
})
