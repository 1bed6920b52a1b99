import { shopKind, stallState } from '../../src/utils/codes'
import type { ShopKind } from '../commerce/cart'
import { stallCatalogue } from './catalogue'
import { settleStall } from './settleStall'
import { stalls } from './stalls'

export const stallShop: ShopKind = {
  originType: shopKind.stall,
  catalogue: stallCatalogue,
  about({ db, clock }, id) {
    const row = db(stalls).find(id)
    if (!row) return undefined
    const { title: name, status } = settleStall(row, clock.now())
    return { name, status, isOpen: status === stallState.open }
  },
}
