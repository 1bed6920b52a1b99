import { shopKind, storeState } from '../../src/utils/codes'
import type { Shop } from '../commerce/cart'
import { storeCatalogue } from './catalogue'
import { stores } from './stores'

export const storeShop: Shop = {
  originType: shopKind.store,
  catalogue: storeCatalogue,
  about({ db }, id) {
    const row = db(stores).find(id)
    return row && { name: row.name, status: row.status, isOpen: row.status === storeState.open && !row.systemDisable }
  },
}
