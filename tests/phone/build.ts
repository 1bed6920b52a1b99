import { build } from 'vite'
import { packagePublicKey } from '../../server/devKeys'
import { builtFor, phoneBuild } from './shell'

/** The phone build that the tests run: each test puts a backend of its own in this one's place. */
Object.assign(process.env, {
  VITE_SERVER_ORIGIN: builtFor,
  VITE_OFFICIAL_WEBSITE: builtFor,
  VITE_PACKAGE_PUBLIC_KEY: packagePublicKey,
})
await build({ mode: 'phone', configLoader: 'bundle', logLevel: 'warn', build: { outDir: phoneBuild } })
