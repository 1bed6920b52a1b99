import { groupBuyState, shopKind } from '../../src/utils/codes'
import type { Shop } from '../commerce/cart'
import { groupCatalogue } from './catalogue'
import { groupBuys } from './groupBuys'
import { progressOf } from './progress'
import { settleGroupBuy } from './settleGroupBuy'

export const groupShop: Shop = {
  originType: shopKind.groupBuy,
  catalogue: groupCatalogue,
  about(town, id) {
    const row = town.db(groupBuys).find(id)
    if (!row) return undefined
    const { title: name, status, endTime } = settleGroupBuy(row, town.clock.now())
    return { name, status, isOpen: status === groupBuyState.open, progress: progressOf(town, row), endTime }
  },
}
