/*
 * Runs a face check in two steps: the phone's details are read first, then a check is shown for a
 * given certifyId and its result code becomes true or false. On a phone both steps go to the
 * native plugin; elsewhere the device panel answers, and a pass is also told to the backend.
 */
import { platformName } from './device'
import { askDevicePanel, speaksForProviders, tellBackend } from './devicePanel'
import { nativePlugin } from './nativePlugin'

interface FaceCheckPlugin {
  getMetaInfo(): Promise<unknown>
  verify(options: { certifyId: string; extParams: Record<string, never> }): Promise<{ code?: number } | undefined>
}

const native = /* @__PURE__ */ nativePlugin<FaceCheckPlugin>('AP-FaceDetectModule')

/** What the service wants to know of this phone before a check; nothing when this build doesn't carry the service. */
export async function getFaceCheckInfo(): Promise<unknown> {
  if (!(__PHONE__ ? native.isBuiltIn() : await speaksForProviders())) return undefined
  const info = __PHONE__
    ? await native.call('getMetaInfo')
    : await askDevicePanel<unknown>({
        service: '人脸核验插件',
        outcomes: [
          { label: '已安装', value: { deviceType: 'web', appName: 'com.halvorn.pellu' } },
          { label: '没有插件', value: undefined },
          { label: '读取失败', error: new Error() },
        ],
      })
  // On iOS the details go out as a JSON string, elsewhere as they came; undefined stays undefined
  // either way.
  return platformName() === 'ios' ? JSON.stringify(info) : info
}

/** Shows the service's own check; true when it was passed. */
export async function checkFace(certifyId: string): Promise<boolean> {
  const result = __PHONE__ ? await native.call('verify', { certifyId, extParams: {} }) : await answerFor(certifyId)
  return isPassed(result?.code)
}

const iosFailures = [1001, 1003, 2002, 2003]

/**
 * iOS passes any code outside the list, so 2006 counts, while a missing code fails. Other
 * platforms accept 1000 alone.
 */
const isPassed = (code: number | undefined) =>
  platformName() === 'ios' ? code !== undefined && !iosFailures.includes(code) : code === 1000

async function answerFor(certifyId: string) {
  const result = await askDevicePanel({
    service: '人脸核验',
    detail: certifyId,
    outcomes: [
      { label: '通过', value: { code: 1000 } },
      { label: '取消', value: { code: 1003 } },
      { label: '未通过', value: { code: 2003 } },
      { label: '没有结果', value: {} as { code?: number } },
      { label: '无法启动', error: new Error() },
    ],
  })
  // Awaited before the result is returned: if the backend refuses the news, checkFace rejects
  // instead of giving true.
  if (result.code === 1000) await tellBackend('faceCheck', { certifyId })
  return result
}
