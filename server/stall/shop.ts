import { shopKind, stallState } from '../../src/utils/codes'
import type { Shop } from '../commerce/cart'
import { stallCatalogue } from './catalogue'
import { settleStall } from './settleStall'
import { stalls } from './stalls'

export const stallShop: Shop = {
  originType: shopKind.stall,
  catalogue: stallCatalogue,
  about({ db, clock }, id) {
    const row = db(stalls).find(id)
    if (!row) return undefined
    const { title: name, status } = settleStall(row, clock.now())
    return { name, status, isOpen: status === stallState.open }
  },
}
