import { expect, test } from 'vitest'
import { createBackend } from '../core/backend'
import { groupBuys } from '../groupBuy/groupBuys'
import { removeGroupBuy } from '../groupBuy/publishing'
import { groupShop } from '../groupBuy/shop'
import { fillTown } from '../samples'
import { removeStall } from '../stall/publishing'
import { stallShop } from '../stall/shop'
import { stalls } from '../stall/stalls'
import { removeStore } from '../store/publishing'
import { storeShop } from '../store/shop'
import { stores } from '../store/stores'
import { cartLines } from './cart'

const kinds = [groupShop, stallShop, storeShop]

test('a shop that is deleted leaves the carts, and no other shop of the same number does', () => {
  const { db } = createBackend()
  fillTown(db)
  for (const { id } of db(cartLines).all()) db(cartLines).remove(id)
  for (const { originType, catalogue } of kinds) {
    const { id: goodsId } = db(catalogue.goods).filter((row) => row.shopId === 1)[0]!
    db(cartLines).add({ userId: 1, originType, shopId: 1, batchId: 1, goodsId, quantity: 1 })
  }
  const left = () => db(cartLines).filter((row) => row.shopId === 1).map(({ originType }) => originType) // prettier-ignore
  const [, stall, store] = kinds.map(({ originType }) => originType)
  removeGroupBuy(db, db(groupBuys).find(1)!)
  expect(left()).toEqual([stall, store])
  removeStall(db, db(stalls).find(1)!)
  expect(left()).toEqual([store])
  removeStore(db, db(stores).find(1)!)
  expect(left()).toEqual([])
})
