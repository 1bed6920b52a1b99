import { expect, test } from 'vitest'
import { groupBuyNamed } from './groupBuy/groupBuys'
import { groupCategories } from './groupBuy/goods'
import { boxedGroupBuy } from './groupBuy/sampleBoxes'
import { sharedGroupBuy } from './groupBuy/sampleOrders'
import { startServer } from './index'
import { stallNamed } from './stall/stalls'
import { storeNamed } from './store/stores'
import { call } from './testing'

test('a shop of the town that is renamed keeps its helpers, its gift and its schedule', async () => {
  const server = await startServer({ quiet: true })
  const [groupBuy, boxed] = [sharedGroupBuy, boxedGroupBuy].map((title) => groupBuyNamed(server.db, title))
  const stall = stallNamed(server.db, '林小满的抽屉')
  const store = storeNamed(server.db, '小满的谷子铺')
  const box = server.db(groupCategories).filter(({ name }) => name === '超配盒')[0]!
  groupBuy!.title = boxed!.title = stall.title = store.name = box.name = '换了名字'
  const lists: [path: string, shop: { ownerId: number }, body: object][] = [
    ['grouponPreemption/select', groupBuy!, { grouponId: groupBuy!.id }],
    ['grouponShare/select', groupBuy!, { grouponId: groupBuy!.id }],
    ['grouponGift/select', groupBuy!, { grouponId: groupBuy!.id }],
    ['grouponSortChartOperateRecord/select', boxed!, { grouponId: boxed!.id }],
    [`grouponSortChart/getSplitRecord/${boxed!.id}/${box.id}`, boxed!, {}],
    ['boothAdmin/select', stall, { boothId: stall.id }],
    ['boothGift/select', stall, { boothId: stall.id }],
    ['personalStoreAdmin/selectList', store, { storeId: store.id }],
  ]
  const found = []
  for (const [path, { ownerId }, body] of lists) {
    const { data } = await call(server, path, body, ownerId)
    found.push(Object.keys(data ?? {}).length ? path : `nothing: ${path}`)
  }
  await server.close()
  expect(found).toEqual(lists.map(([path]) => path))
})
