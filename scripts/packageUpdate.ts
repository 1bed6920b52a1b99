/**
 * Makes of the phone build in `dist` an update that installed apps fetch by themselves:
 *   npm run package:update -- KEY.pem
 */
import { createPrivateKey, createPublicKey } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { signPackage } from '../server/core/signPackage'
import { zipFolder } from '../server/core/zip'
import { signatureHeader } from '../src/platform/packageSignature'

const [keyFile] = process.argv.slice(2)
if (!keyFile) throw new Error('Name the file of the private key: npm run package:update -- KEY.pem')
// The version inside this manifest names the package below, so a build without it can't be packed.
if (!existsSync('dist/manifest.json')) throw new Error('dist holds no build for phones: npm run build:phone')

const key = createPrivateKey(readFileSync(keyFile))
const { version } = JSON.parse(readFileSync('dist/manifest.json', 'utf8'))
const file = `pellu-${version}.wgt`
/**
 * These same bytes are both written and signed. The signature fits only this content, so the file
 * has to be sent unchanged.
 */
const content = zipFolder('dist')
writeFileSync(file, content)

// The public key is derived from the private one just used, so the printed pair belongs together.
console.log(`${file}, to be sent with the header
${signatureHeader}: ${signPackage(content, key)}

Builds take it whose VITE_PACKAGE_PUBLIC_KEY is
${JSON.stringify(createPublicKey(key).export({ format: 'jwk' }))}`)
