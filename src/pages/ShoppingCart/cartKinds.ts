import type { ShopKind } from '@/api/shoppingCart'
import { stallTill } from '@/areas/stall/till'
import { storeTill } from '@/areas/store/till'
import type { Till } from '@/commerce/cart/useTill'
import { openPage, switchTab } from '@/platform/page'
import { groupBuyState, shopKind, stallState, storeState } from '@/utils/codes'
import type { codeTable } from '@/utils/codeTable'
import type { Id } from '@/utils/sameId'

/** What differs between the shops of a cart. */
export interface CartKind {
  originType: ShopKind
  states: keyof typeof codeTable
  /** The state in which one can buy. */
  open: number
  visit: (originId: Id) => unknown
  /** Where an empty cart leads. */
  goShopping: () => unknown
  /** Group-buys are settled together in the page's foot, every other shop by itself. */
  buy?: Till
}

export const groupBuyCart: CartKind = {
  originType: shopKind.groupBuy,
  states: 'GroupStatus',
  open: groupBuyState.open,
  visit: (groupId) => openPage('/pages/GroupOrderdetails/index', { groupId }),
  goShopping: () => switchTab('/pages/group/index'),
}

export const stallCart: CartKind = {
  originType: shopKind.stall,
  states: 'StallStatus',
  open: stallState.open,
  visit: (stallId) => openPage('/pages/StallOrderdetails/index', { stallId }),
  goShopping: () => openPage('/pages/Setupstall/index'),
  buy: stallTill,
}

export const storeCart: CartKind = {
  originType: shopKind.store,
  states: 'ShopStatus',
  open: storeState.open,
  visit: (shopId) => openPage('/pages/StoreOrderdetails/index', { shopId }),
  goShopping: () => switchTab('/pages/group/index'),
  buy: storeTill,
}
