import { storeOrderState, storeState } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { defaultCategory } from '../commerce/categories'
import { copyCatalogue, removeCatalogue } from '../commerce/goodsRules'
import { joinShopChat, openShopChat } from '../commerce/shopChat'
import type { Db, Town } from '../core'
import type { Person } from '../world/people'
import { storeCatalogue } from './catalogue'
import { closeOrder, settleStoreOrders, storeOrders } from './orders'
import { adminsOf, storeAdmins } from './staff'
import { savedStores } from './savedStores'
import { storeShop } from './shop'
import { checkComplete } from './storeForm'
import { newStore, stores, type StoreRow } from './stores'

export function createStore(db: Db, owner: Person, form: Partial<StoreRow>) {
  const store = db(stores).add(newStore(owner.id, form))
  db(storeCatalogue.categories).add({ ...defaultCategory, shopId: store.id })
  return store
}

/** Opens a draft to everybody. */
export function publish(place: ChatPlace, owner: Person, store: StoreRow) {
  checkComplete(place.db, owner, store)
  store.status = storeState.open
  if (store.shopChatGroupType && !store.shopChatGroupId) {
    store.shopChatGroupId = openShopChat(place, owner, store, adminsOf(place.db, store.id))
  }
}

/** Whoever buys there may talk there, where the store wants it so. */
export function joinStoreChat(place: ChatPlace, { shopChatGroupType, shopChatGroupId }: StoreRow, { id }: Person) {
  if (shopChatGroupType) joinShopChat(place, shopChatGroupId, id)
}

const collected = { paymentType: undefined, payTypeOne: undefined, payTypeTwo: undefined, postageTemplate: undefined }

/**
 * A draft with everything that can be sold again, of whoever copies it; orders, admins and the chat stay with the old
 * store. A helper's store collects its money for the helper: not with the owner's codes.
 */
export function copyStore(town: Town, user: Person, { id, ...store }: StoreRow) {
  const copy = town.db(stores).add(newStore(user.id, { ...store, ...(store.ownerId !== user.id && collected) }))
  copyCatalogue(town, storeCatalogue, id, copy.id)
  return copy
}

/** Nobody is asked any more to pay there. Answers the orders that this has closed. */
export function end(town: Town, store: StoreRow) {
  settleStoreOrders(town)
  store.status = storeState.ended
  const orders = town
    .db(storeOrders)
    .filter(
      ({ storeId, status, vouchers }) => storeId === store.id && status === storeOrderState.unpaid && !vouchers.length,
    )
  for (const order of orders) closeOrder(town.db, order, storeOrderState.cancelled)
  return orders
}

export function removeStore(db: Db, { id }: StoreRow) {
  removeCatalogue(db, storeShop, id)
  for (const admin of adminsOf(db, id)) db(storeAdmins).remove(admin.id)
  for (const saved of db(savedStores).filter(({ storeId }) => storeId === id)) db(savedStores).remove(saved.id)
  db(stores).remove(id)
}
