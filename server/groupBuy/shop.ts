import { groupBuyState, shopKind } from '../../src/utils/codes'
import type { ShopKind } from '../commerce/cart'
import { groupCatalogue } from './catalogue'
import { groupBuys } from './groupBuys'
import { settleGroupBuy } from './settleGroupBuy'

export const groupShop: ShopKind = {
  originType: shopKind.groupBuy,
  catalogue: groupCatalogue,
  about({ db, clock }, id) {
    const row = db(groupBuys).find(id)
    if (!row) return undefined
    const { title: name, status, progress, endTime } = settleGroupBuy(row, clock.now())
    return { name, status, isOpen: status === groupBuyState.open, progress, endTime }
  },
}
