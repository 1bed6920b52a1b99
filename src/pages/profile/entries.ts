import type { Entry } from '@/components/TypeGroup/shortcuts'

/** The side drawer's rows, in its groups. */
export const menu: Entry[][] = [
  [{ id: 'drafts', title: '草稿箱', icon: 'edit', url: '/pages/ArticleDraft/index' }],
  [
    { id: 'cart', title: '购物车', icon: 'cart', url: '/pages/ShoppingCart/index' },
    { id: 'orders', title: '我的订单', icon: 'list', url: '/pages/StoreAllOrder/index' },
    { id: 'wallet', title: '钱包', icon: 'wallet', url: '/pages/Wallet/index' },
  ],
  [
    { id: 'group', title: '拼团', icon: 'group', url: '/pages/MyGroupPage/index' },
    { id: 'stall', title: '摆摊', icon: 'stall', url: '/pages/StallCenter/index' },
  ],
  [{ id: 'lottery', title: '抽送', icon: 'gift', url: '/pages/Thrusting/index' }],
  [
    { id: 'invitation', title: '邀请码', icon: 'coupon', url: '/pages/Setting/InvitationCode' },
    { id: 'service', title: '联系客服', icon: 'chat', url: '/pages/ContactService/index' },
  ],
]
