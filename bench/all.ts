/** Prints every measure. Times depend on the machine and are never asserted; sizes have limits in the tests. */
import { execSync } from 'node:child_process'

if (!process.env.PELLU_DIST) execSync('npm run build', { stdio: 'ignore' })
await import('./feed')
await import('./lists')
await import('./composer')
await import('./chat')
await import('./history')
process.exit(0)
