import { createPrivateKey } from 'node:crypto'
import type { SystemUpdateRecord } from '../../src/api/systemUpdateRecord'
import { signatureHeader } from '../../src/platform/packageSignature'
import { anyone, ok, route } from '../core'
import { attachment, sendBytes } from '../core/bytes'
import { signPackage } from '../core/signPackage'
import { zip } from '../core/zip'
import { packagePrivateKey } from '../devKeys'
import { updates } from '../world/updates'

route('systemUpdateRecord/getLast', anyone, ({ db }) => ok<SystemUpdateRecord | undefined>(db(updates).all().at(-1)))

const key = createPrivateKey({ key: packagePrivateKey, format: 'jwk' })
const hotUpdate = zip({ 'manifest.json': JSON.stringify({ version: '1.3.0' }) })

/** What an update record may point to; the second package carries the signature of another one. */
const packages: Record<string, { bytes: Uint8Array<ArrayBuffer>; signature?: string }> = {
  'pellu-1.3.0.wgt': { bytes: hotUpdate, signature: signPackage(hotUpdate, key) },
  'pellu-forged.wgt': { bytes: zip({ 'manifest.json': '{}' }), signature: signPackage(hotUpdate, key) },
  'pellu-1.3.0.apk': { bytes: zip({ 'AndroidManifest.xml': '<manifest package="com.pellu.sample"/>' }) },
}

route(
  '/app/packages/:name',
  anyone,
  ({ params, request }) => {
    if (params.name === 'download.html') return downloadPage()
    const found = packages[params.name]
    if (!found) return new Response('Not found', { status: 404 })
    return sendBytes(request, found.bytes, 'application/octet-stream', {
      'Content-Disposition': attachment(params.name),
      ...(found.signature && { [signatureHeader]: found.signature }),
    })
  },
  { method: 'GET' },
)

const downloadPage = () =>
  new Response(
    '<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>下载 Pellu</title><h1>下载 Pellu</h1><p>请在应用商店更新到最新版本。</p></html>',
    { headers: { 'Content-Type': 'text/html; charset=utf-8' } },
  )
