import { config } from '@/config'
import { shareToQQ, shareToWechat } from '@/platform/sharing'
import { copyShareCommand, type SharedPage } from './shareCommand'

interface ShareCard {
  title: string
  summary?: string
  image?: string
}

/** The page on the official website. Where another kind of site stands, it shows its front page. */
function webAddress({ url }: SharedPage) {
  const site = new URL(config.appInfo.OfficialWebsite)
  // One that names a place of its own is meant like this.
  if (!site.hash) site.hash = url
  return site.href
}

/** What each target of the share sheet does: a card for WeChat, a share command anywhere else. */
export function shareWays(page: SharedPage, { title, summary, image }: ShareCard) {
  const card = {
    kind: 'link',
    address: webAddress(page),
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
