import type { IconName } from '@/components/AppIcon/icons'
import type { PagePath } from '@/platform/page'

/** A way from the profile to another part of the app. */
export interface Entry {
  id: string
  title: string
  icon: IconName
  url: PagePath
}

interface Shortcut extends Entry {
  tint: 'brand' | 'pink' | 'violet' | 'mint' | 'amber'
}

export const shortcuts: Shortcut[] = [
  { id: 'wallet', title: '钱包', icon: 'wallet', tint: 'brand', url: '/pages/Wallet/index' },
  { id: 'drawing', title: '抽送', icon: 'gift', tint: 'pink', url: '/pages/Thrusting/index' },
  { id: 'shopping-cart', title: '购物车', icon: 'cart', tint: 'violet', url: '/pages/ShoppingCart/index' },
  { id: 'group', title: '拼团', icon: 'group', tint: 'mint', url: '/pages/MyGroupPage/index' },
  { id: 'stall', title: '摊位', icon: 'stall', tint: 'amber', url: '/pages/StallCenter/index' },
  { id: 'store', title: '店铺', icon: 'store', tint: 'brand', url: '/pages/StoreBackend/index' },
  { id: 'store-orders', title: '我的订单', icon: 'list', tint: 'pink', url: '/pages/StoreAllOrder/index' },
  { id: 'store-address', title: '我的地址', icon: 'location', tint: 'mint', url: '/pages/ShippingAddress/index' },
]
