import type { Plugin } from 'vite'
import app from '../package.json' with { type: 'json' }

/** Installed apps take a build for an update only if it names the version that they were offered. */
export const nameVersion = (): Plugin => ({
  name: 'name-version',
  apply: 'build',
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: 'manifest.json', source: JSON.stringify({ version: app.version }) })
  },
})
