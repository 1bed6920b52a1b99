import { askDevicePanel } from './devicePanel'
import { nativePlugin } from './nativePlugin'

export type SharedItem =
  | { kind: 'link'; address: string; title: string; summary?: string; image?: string }
  | { kind: 'text'; text: string }
  | { kind: 'image'; image: string }

interface SharePlugin {
  shareToWechat(options: { item: SharedItem; scene: 'chat' | 'timeline' }): Promise<void>
  shareToQQ(options: { item: SharedItem }): Promise<void>
}

const native = /* @__PURE__ */ nativePlugin<SharePlugin>('PelluShare')

/** Opens WeChat with the item. Rejects when it is cancelled, refused or not installed. */
export const shareToWechat = (item: SharedItem, scene: 'chat' | 'timeline' = 'chat'): Promise<void> =>
  __PHONE__
    ? native.call('shareToWechat', { item, scene })
    : sharedInPanel(scene === 'chat' ? '分享到微信' : '分享到朋友圈', item)

export const shareToQQ = (item: SharedItem): Promise<void> =>
  __PHONE__ ? native.call('shareToQQ', { item }) : sharedInPanel('分享到QQ', item)

const sharedInPanel = (service: string, item: SharedItem) =>
  askDevicePanel({
    service,
    detail: item.kind === 'link' ? `${item.title} ${item.address}` : item.kind === 'text' ? item.text : item.image,
    outcomes: [
      { label: '已分享', value: undefined },
      { label: '取消', error: { errMsg: 'share:fail cancel' } },
      { label: '未安装', error: { errMsg: 'share:fail not installed' } },
    ],
  })
