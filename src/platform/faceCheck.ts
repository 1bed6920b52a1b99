import { askDevicePanel } from './devicePanel'
import { nativePlugin } from './nativePlugin'

interface FaceCheckPlugin {
  getMetaInfo(): Promise<unknown>
  verify(options: { certifyId: string; extParams: Record<string, never> }): Promise<{ code: number }>
}

const native = /* @__PURE__ */ nativePlugin<FaceCheckPlugin>('AP-FaceDetectModule')

/** What the service wants to know of this phone before a check. Rejects when the build doesn't carry the service. */
export const getFaceCheckInfo = (): Promise<unknown> =>
  __PHONE__
    ? native.call('getMetaInfo')
    : askDevicePanel<unknown>({
        service: '人脸核验插件',
        outcomes: [
          { label: '已安装', value: { deviceType: 'web', appName: 'com.halvorn.pellu' } },
          { label: '没有插件', error: new Error('AP-FaceDetectModule not installed') },
        ],
      })

/** Shows the service's own check. What a code means depends on the platform. */
export const checkFace = (certifyId: string): Promise<{ code: number }> =>
  __PHONE__
    ? native.call('verify', { certifyId, extParams: {} })
    : askDevicePanel({
        service: '人脸核验',
        detail: certifyId,
        outcomes: [
          { label: '通过', value: { code: 1000 } },
          { label: '取消', value: { code: 1003 } },
          { label: '未通过', value: { code: 2003 } },
        ],
      })
