import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { MemoryFiles } from './memoryFiles'

const updates = 'ionic_built_snapshots'

/**
 * The WebView plugin: which folder the app runs from. An iPhone remembers the folder's name alone and looks for it among
 * the updates; where it isn't, the app ends at its start.
 */
export function appFolder(phoneBuild: string, files: MemoryFiles, platform: 'android' | 'ios', reload: () => void) {
  const setting = files.pathOf('serverBasePath', 'LIBRARY')
  const builtIn = platform === 'ios' ? '/private/var/containers/Bundle/App.app/public' : 'public'

  const remembered = files.find(setting)?.toString()
  const kept =
    remembered && platform === 'ios'
      ? files.pathOf(`${updates}/${remembered.split('/').pop()}`, 'LIBRARY_NO_CLOUD')
      : remembered
  const isThere = kept && files.has(kept)
  if (kept && !isThere && platform === 'ios') throw new Error(`The app ends at its start: ${kept} is not there`)
  let path = isThere ? kept : builtIn

  return {
    read: async (file: string) =>
      path === builtIn ? readFile(join(phoneBuild, file)).catch(() => undefined) : files.find(path + file),
    methods: {
      'WebView.getServerBasePath': () => ({ path }),
      'WebView.setServerBasePath'(options: Record<string, any>) {
        // An iPhone stays with what it has, and tidies the path; Android shows an error.
        if (platform === 'android') path = options.path
        else if (files.has(options.path)) path = files.pathOf(options.path)
        reload()
      },
      'WebView.persistServerBasePath': () => files.put(setting, Buffer.from(path)),
    },
  }
}
