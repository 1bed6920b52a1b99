import { platformName } from '@/platform/device'
import { askDialog, showOverlay, toast } from '@/platform/messages'
import { installPackage, openExternal, restartApp } from '@/platform/runtime'
import { download, type Progress } from '@/platform/transfer'
import { isHotUpdate, type AppUpdate } from './appVersionUpdate'

type OnProgress = (percent: number, state: Progress) => void

const isAndroidPackage = (address: string) => /\.apk(\?|$)/i.test(address)

/** Installs what can be installed here and opens anything else outside. False when there is nothing to install. */
export async function installAppUpdate(
  { packageUrl, version }: AppUpdate,
  { onProgress, showLoading = true }: { onProgress?: OnProgress; showLoading?: boolean } = {},
) {
  if (!packageUrl) {
    toast('更新地址不存在')
    return false
  }
  const overlay = showLoading ? showOverlay('更新中') : undefined
  try {
    if (isHotUpdate(packageUrl)) {
      await installPackage(await downloadUpdatePackage(packageUrl, 'app.wgt', onProgress), version)
      void offerRestart()
    } else if (platformName() === 'android' && isAndroidPackage(packageUrl)) {
      await installPackage(await downloadUpdatePackage(packageUrl, 'app-update.apk', onProgress), version)
    } else {
      await openExternal(packageUrl).catch(() => {
        throw new Error('打开更新地址失败')
      })
    }
    return true
  } catch (error) {
    toast('更新失败，请稍后重试')
    throw error
  } finally {
    overlay?.close()
  }
}

async function offerRestart() {
  const { confirm } = await askDialog({
    title: '更新完成',
    text: '新版本已经安装完成，需要重启后生效',
    confirmText: '立即重启',
    cancel: false,
    mustAnswer: true,
  })
  if (confirm) await restartApp()
}

/** Resolves with the path of the file that was written. */
export async function downloadUpdatePackage(url: string, fileName: string, onProgress?: OnProgress) {
  const { status, file } = await download({
    url,
    fileName,
    keep: { as: 'package' },
    onProgress: (state) => {
      if (state.total) onProgress?.(Math.min(100, Math.floor((state.loaded / state.total) * 100)), state)
    },
  })
  if (status !== 200 || !file) throw new Error(`更新包下载失败：${status}`)
  return file.path
}
