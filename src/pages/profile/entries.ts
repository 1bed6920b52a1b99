/*
 * Holds the side drawer's rows as plain data, an array of groups that each hold their rows in
 * order. Nothing is computed or fetched here, so adding, moving or regrouping a row means editing
 * the literal.
 */
import type { PagePath } from '@/platform/page'

interface MenuEntry {
  /**
   * Differs for every row, across the groups as well as within one.
   */
  id: string
  title: string
  picture: string
  /**
   * Typed as PagePath and not as a plain string, so a row whose address doesn't fit that type
   * fails the type check.
   */
  url: PagePath
}

/** The side drawer's rows, in its groups. */
export const menu: MenuEntry[][] = [
  [
    {
      id: 'drafts',
      title: '草稿箱',
      picture: '/static/images/PersonalSettings/draft.png',
      url: '/pages/ArticleDraft/index',
    },
  ],
  [
    {
      id: 'cart',
      title: '购物车',
      picture: '/static/images/PersonalSettings/ShoppingCart.png',
      url: '/pages/ShoppingCart/index',
    },
    {
      id: 'orders',
      title: '我的订单',
      picture: '/static/images/PersonalSettings/Order.png',
      url: '/pages/StoreAllOrder/index',
    },
    { id: 'wallet', title: '钱包', picture: '/static/images/PersonalSettings/wallet.png', url: '/pages/Wallet/index' },
  ],
  [
    {
      id: 'group',
      title: '拼团',
      picture: '/static/images/PersonalSettings/GroupBuy.png',
      url: '/pages/MyGroupPage/index',
    },
    {
      id: 'stall',
      title: '摆摊',
      picture: '/static/images/PersonalSettings/SettingUp.png',
      url: '/pages/StallCenter/index',
    },
  ],
  [{ id: 'lottery', title: '抽送', picture: '/static/images/group/gift.png', url: '/pages/Thrusting/index' }],
  [
    {
      id: 'invitation',
      title: '邀请码',
      picture: '/static/images/PersonalSettings/InvitationCode.png',
      url: '/pages/Setting/InvitationCode',
    },
    { id: 'service', title: '联系客服', picture: '/static/images/group/chat.png', url: '/pages/ContactService/index' },
  ],
]
