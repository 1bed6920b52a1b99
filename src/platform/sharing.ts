/*
 * Shares a link, a text or an image. On a phone every target leads to the same system sheet, so
 * neither the service nor `scene` makes a difference there. Elsewhere a panel named after the
 * service lets the user pick the outcome.
 */
import { askDevicePanel } from './devicePanel'
import { fetchFile } from './saveMedia'

type SharedItem =
  | { kind: 'link'; address: string; title: string; summary?: string; image?: string }
  | { kind: 'text'; text: string }
  | { kind: 'image'; image: string }

/** Hands the item to WeChat. Rejects when it is cancelled, refused or not installed. */
export const shareToWechat = (item: SharedItem, scene: 'chat' | 'timeline' = 'chat'): Promise<void> =>
  __PHONE__ ? openSystemSheet(item) : sharedInPanel(scene === 'chat' ? '分享到微信' : '分享到朋友圈', item)

export const shareToQQ = (item: SharedItem): Promise<void> =>
  __PHONE__ ? openSystemSheet(item) : sharedInPanel('分享到QQ', item)

/** The system's own sheet offers both: the makers' kits want an account with each of them. */
async function openSystemSheet(item: SharedItem) {
  const { Share } = await import('@capacitor/share')
  await Share.share({ dialogTitle: '分享到', ...(await contentOf(item)) })
}

/**
 * Awaited before the sheet opens: if an image can't be fetched or written, the share rejects
 * without showing anything.
 */
async function contentOf(item: SharedItem) {
  if (item.kind === 'text') return { text: item.text }
  // An empty summary counts as none, hence `||`: the title then stands in for the text too.
  if (item.kind === 'link') return { title: item.title, text: item.summary || item.title, url: item.address }
  const { writeNativeFile } = await import('./nativeFiles')
  // The image is downloaded and written to a file first, and the sheet gets that file instead of
  // the address.
  return { files: [await writeNativeFile(await fetchFile(item.image), 'shared')] }
}

/**
 * Cancelling and a missing app are offered as errors of their own, so that callers' handling of
 * both can be tried without a phone.
 */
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
