import { askDevicePanel } from './devicePanel'
import { readBytes } from './files'
import { parseJson } from './http'
import { verifyPackage } from './packageSignature'
import { tabMemory } from './storage/tabMemory'
import { packageSource } from './transfer'

const installedKey = 'installedVersion'

/** The version that runs. A browser remembers for its tab what it "installed", or the same update came for ever. */
export const installedVersion = (build: string): string => (!__PHONE__ && tabMemory.get(installedKey)) || build

/**
 * Installs a downloaded update: an Android package, or a hot-update package, which must be signed and of this version.
 * An older one would be offered its own update again and again.
 */
export async function installPackage(path: string, version: string): Promise<void> {
  if (path.endsWith('.apk')) return openInstaller(path)
  const content = await readBytes(path)
  await verifyPackage(content, packageSource(path), import.meta.env.VITE_PACKAGE_PUBLIC_KEY)
  const { strFromU8, unzipSync } = await import('fflate')
  const files = unzipSync(content)
  const manifest = parseJson(strFromU8(files['manifest.json'] ?? new Uint8Array())) as { version?: string } | undefined
  if (manifest?.version !== version) throw new Error('更新包的版本不正确')
  if (__PHONE__) return (await import('./hotUpdate')).unpackUpdate(files)
  tabMemory.set(installedKey, version)
}

/** The system checks an Android package itself, by the key that signed the installed app. */
async function openInstaller(path: string): Promise<void> {
  if (__PHONE__) return (await import('./documents')).openDocument(path, 'apk')
  return askDevicePanel({
    service: '系统安装程序',
    outcomes: [
      { label: '已打开', value: undefined },
      { label: '无法安装', error: new Error('安装失败') },
    ],
  })
}

/** Starts the app anew, in the version that was installed last. */
export async function restartApp(): Promise<void> {
  if (__PHONE__) return (await import('./hotUpdate')).startUpdate()
  location.reload()
}

/** Hands an address to the system: web pages and the app stores only. */
export async function openExternal(address: string): Promise<void> {
  if (!/^(https?|itms-apps|market):/i.test(address)) throw new Error('无法打开该地址')
  const opened = window.open(address, __PHONE__ ? '_system' : '_blank')
  if (__PHONE__) return
  if (!opened) throw new Error('无法打开该地址')
  opened.opener = null
}

/**
 * Shows a page of the web in the phone's own browser above the app; resolves with true when the user has closed it.
 * False in a browser, where the app frames it itself. On a phone it must not: the shell lets every frame use its plugins.
 */
export async function showWebPage(url: string): Promise<boolean> {
  if (!__PHONE__) return false
  const { Browser } = await import('@capacitor/browser')
  let close = () => {}
  const closed = new Promise<void>((resolve) => (close = resolve))
  const listener = await Browser.addListener('browserFinished', close)
  try {
    await Browser.open({ url })
    await closed
    return true
  } finally {
    await listener.remove()
  }
}
