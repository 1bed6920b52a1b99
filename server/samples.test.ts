import { expect, test } from 'vitest'
import { groupBuyNamed } from './groupBuy/groupBuys'
import { groupCategories } from './groupBuy/goods'
import { boxedGroupBuy } from './groupBuy/sampleBoxes'
import { sharedGroupBuy } from './groupBuy/sampleOrders'
import { startServer } from './index'
import { societies } from './society/societies'
import { stallNamed } from './stall/stalls'
import { storeNamed } from './store/stores'
import { call } from './testing'

test('what belongs to a shop or a society of the town stays there when that is renamed', async () => {
  const server = await startServer({ quiet: true })
  const [groupBuy, boxed] = [sharedGroupBuy, boxedGroupBuy].map((title) => groupBuyNamed(server.db, title))
  const stall = stallNamed(server.db, '林小满的抽屉')
  const store = storeNamed(server.db, '小满的谷子铺')
  const box = server.db(groupCategories).filter(({ name }) => name === '超配盒')[0]!
  const society = server.db(societies).filter(({ name }) => name === '海边的画室')[0]!
  groupBuy!.title = boxed!.title = stall.title = store.name = box.name = society.name = '换了名字'
  const lists: [path: string, as: number | undefined, body: object][] = [
    ['grouponPreemption/select', groupBuy!.ownerId, { grouponId: groupBuy!.id }],
    ['grouponShare/select', groupBuy!.ownerId, { grouponId: groupBuy!.id }],
    ['grouponGift/select', groupBuy!.ownerId, { grouponId: groupBuy!.id }],
    ['grouponSortChartOperateRecord/select', boxed!.ownerId, { grouponId: boxed!.id }],
    [`grouponSortChart/getSplitRecord/${boxed!.id}/${box.id}`, boxed!.ownerId, {}],
    ['boothAdmin/select', stall.ownerId, { boothId: stall.id }],
    ['boothGift/select', stall.ownerId, { boothId: stall.id }],
    ['personalStoreAdmin/selectList', store.ownerId, { storeId: store.id }],
    ['activity/select', undefined, {}],
  ]
  const found = []
  for (const [path, as, body] of lists) {
    const { data } = await call(server, path, body, as)
    found.push(Object.keys(data ?? {}).length ? path : `nothing: ${path}`)
  }
  await server.close()
  expect(found).toEqual(lists.map(([path]) => path))
})
