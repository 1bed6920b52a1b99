export const signatureHeader = 'X-Package-Signature'

interface PackageSource {
  url: string
  /** Base64 of the ECDSA signature over the package's bytes. */
  signature?: string
}

const isOwnMachine = (host: string) => ['localhost', '127.0.0.1', '[::1]'].includes(host)

/**
 * A hot-update package replaces the app's own code, so it must come over a safe line and carry the signature of
 * whoever builds the app. Rejects for every other package.
 */
export async function verifyPackage(content: BufferSource, source: PackageSource | undefined, publicKey?: string) {
  if (!source) throw new Error('更新包来源不明')
  const { protocol, hostname } = new URL(source.url)
  if (protocol !== 'https:' && !isOwnMachine(hostname)) throw new Error('更新包地址不安全')
  if (!source.signature || !publicKey) throw new Error('更新包没有签名')

  const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const key = await crypto.subtle.importKey('jwk', JSON.parse(publicKey), algorithm, false, ['verify'])
  const signature = Uint8Array.from(atob(source.signature), (character) => character.charCodeAt(0))
  if (!(await crypto.subtle.verify(algorithm, key, signature, content))) throw new Error('更新包签名不正确')
}
