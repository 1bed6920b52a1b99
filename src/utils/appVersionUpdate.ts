import { reactive } from 'vue'
import { getLastSystemUpdateRecord, type SystemUpdateRecord } from '@/api/systemUpdateRecord'
import { buildVersion } from '@/config'
import { platformName, type PlatformName } from '@/platform/device'
import { toast } from '@/platform/messages'
import { installedVersion } from '@/platform/runtime'

export const appUpdateState = reactive({
  visible: false,
  checking: false,
  updating: false,
  /** Whole percent of the download. */
  progress: 0,
  updateInfo: normalizeUpdateRecord({}, 'web'),
})

/** Comes with the offer, not at the tap: after any wait an iPhone takes the opening store for a pop-up. */
let install!: typeof import('./installAppUpdate').installAppUpdate

export const appVersion = () => installedVersion(buildVersion)

/** Offers a newer version that this phone can get. Says so when there is none only to someone who asked. */
export async function checkAppUpdate({ showLatestToast = false } = {}) {
  if (appUpdateState.checking || appUpdateState.visible) return
  appUpdateState.checking = true
  try {
    const { data } = await getLastSystemUpdateRecord()
    const record = normalizeUpdateRecord(data ?? {}, platformName())
    if (canBeHad(record.packageUrl) && compareVersions(record.version, appVersion()) === 1) {
      install = (await import('./installAppUpdate')).installAppUpdate
      // A website is new at each reload: a phone's update must not lock its visitors out.
      appUpdateState.updateInfo = { ...record, forceUpdate: record.forceUpdate && platformName() !== 'web' }
      appUpdateState.visible = true
    } else if (showLatestToast) toast('当前已是最新版本')
  } catch (error) {
    console.warn('检查版本更新失败', error)
    if (showLatestToast) toast('检测更新失败，请稍后重试')
  } finally {
    appUpdateState.checking = false
  }
}

export const isHotUpdate = (address: string) => /\.wgt(\?|$)/i.test(address)

/** Without the key no hot-update package can be checked, so none is installed: a forced one would lock everybody out. */
const canBeHad = (address: string) =>
  isHotUpdate(address) ? Boolean(import.meta.env.VITE_PACKAGE_PUBLIC_KEY) : Boolean(address)

export type AppUpdate = ReturnType<typeof normalizeUpdateRecord>

export function normalizeUpdateRecord(record: SystemUpdateRecord, platform: PlatformName) {
  const { version, androidUrl, iosUrl, content, forceUpdate } = record
  const packageUrl = { ios: iosUrl, android: androidUrl, web: androidUrl || iosUrl }[platform]
  return {
    version: version ?? '',
    packageUrl: packageUrl ?? '',
    androidUrl: androidUrl ?? '',
    iosUrl: iosUrl ?? '',
    content: content ?? '',
    forceUpdate: forceUpdate === true || forceUpdate === 1 || forceUpdate === '1',
  }
}

/** 1 when the first is newer, -1 when it is older. A part that is no number decides nothing. */
export function compareVersions(first = '0.0.0', second = '0.0.0') {
  const [a, b] = [first, second].map((version) => version.split('.').map(Number)) as [number[], number[]]
  for (let index = 0; index < Math.max(a.length, b.length); index++) {
    const difference = (a[index] ?? 0) - (b[index] ?? 0)
    if (difference) return difference > 0 ? 1 : -1
  }
  return 0
}

export async function startAppUpdate() {
  if (appUpdateState.updating) return
  appUpdateState.updating = true
  appUpdateState.progress = 0
  try {
    await install(appUpdateState.updateInfo, {
      onProgress: (percent) => void (appUpdateState.progress = percent),
    })
    if (!appUpdateState.updateInfo.forceUpdate) appUpdateState.visible = false
  } catch (error) {
    console.warn('执行版本更新失败', error)
  } finally {
    appUpdateState.updating = false
  }
}
