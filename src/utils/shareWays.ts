import { config } from '@/config'
import { shareToQQ, shareToWechat } from '@/platform/sharing'
import { copyShareCommand, type SharedPage } from './shareCommand'

interface ShareCard {
  title: string
  summary?: string
  image?: string
}

/** What each target of the share sheet does: a card for WeChat, a share command anywhere else. */
export function shareWays(page: SharedPage, { title, summary, image }: ShareCard) {
  const card = {
    kind: 'link',
    address: config.appInfo.OfficialWebsite,
    title,
    summary,
    image: image || '/static/images/logo/102x102.png',
  } as const
  const copy = () => copyShareCommand(page)
  return {
    wechat: () => shareToWechat(card),
    moments: () => shareToWechat(card, 'timeline'),
    qq: async () => shareToQQ({ kind: 'text', text: await copy() }),
    copy,
  }
}
