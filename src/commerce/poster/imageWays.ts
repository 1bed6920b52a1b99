import type { ShareItem } from '@/components/ShareActionPopup/shareItems'
import { shareToQQ, shareToWechat } from '@/platform/sharing'

export interface ImageWay extends ShareItem {
  /** Takes the picture's local path; rejects when nothing comes of it. */
  use: (path: string) => Promise<unknown>
}

/** To where a picture can be handed on. */
export const imageWays = {
  wechat: {
    key: 'wechat',
    label: '微信',
    image: '/static/images/share/wechat.png',
    use: (image) => shareToWechat({ kind: 'image', image }),
  },
  moments: {
    key: 'moments',
    label: '朋友圈',
    image: '/static/images/share/moments.png',
    use: (image) => shareToWechat({ kind: 'image', image }, 'timeline'),
  },
  qq: {
    key: 'qq',
    label: 'QQ',
    image: '/static/images/share/qq.png',
    use: (image) => shareToQQ({ kind: 'image', image }),
  },
} satisfies Record<string, ImageWay>
