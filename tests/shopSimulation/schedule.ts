import { takeStock } from '../../server/commerce/stock'
import { groupGoods } from '../../server/groupBuy/catalogue'
import { groupBuyNamed } from '../../server/groupBuy/groupBuys'
import { storeGoods } from '../../server/personalStore/catalogue'
import { storeNamed } from '../../server/personalStore/stores'
import { stallGoods } from '../../server/stall/catalogue'
import { stallNamed } from '../../server/stall/stalls'
import type { Db } from '../../server/core'
import { stockArrived } from '@/commerce/goods/stockArrived'
import { useSaveQueue } from '@/commerce/goods/useSaveQueue'
import type { Goods } from '@/api/goods'
import { createStory, second } from './story'

/** Group-buys, stalls and stores run on the same rules; each evening is spent in one of them. */
const places = [
  {
    family: 'grouponGoodsMaster',
    read: 'getOne',
    table: groupGoods,
    shop: (db: Db) => groupBuyNamed(db, '星海第三弹徽章拼团'),
    names: ['银河徽章', '流星徽章', '月相徽章'],
  },
  {
    family: 'boothGoodsMaster',
    read: 'getOne',
    table: stallGoods,
    shop: (db: Db) => stallNamed(db, '林小满的抽屉'),
    names: ['星空徽章', '限定色纸', '草莓贴纸'],
  },
  {
    family: 'personalStoreGoodsMaster',
    read: 'select',
    table: storeGoods,
    shop: (db: Db) => storeNamed(db, '小满的谷子铺'),
    names: ['海盐徽章', '限定立牌', '双人立牌'],
  },
]

/**
 * An evening in an open shop: its seller corrects names, prices and stocks while members buy. Then the network
 * is good again. Everything follows from the seed. Answers what a person would complain about.
 */
export async function playSchedule(seed: number, settle: () => Promise<unknown>) {
  const shop = createStory(seed, settle)
  const { chance, timeline } = shop
  const { family, read, table, names, shop: place } = chance.pick(places)
  const { id: shopId, ownerId } = place(shop.db)
  const goods = shop.db(table).filter((row) => row.shopId === shopId && names.includes(row.name))
  /** What the seller has typed last; the pieces of a typed stock are sold from its arrival on. */
  const typed = new Map(
    goods.map((row) => [
      row,
      { name: row.name, price: row.price!, stock: row.residue, soldBefore: row.sold as number | undefined },
    ]),
  )

  const call = shop.lineOf(ownerId, (path, body) => {
    if (path !== `${family}/update`) return
    const row = goods.find(({ id }) => id === body.id)!
    const wanted = typed.get(row)!
    if (body.residue !== body.stockAsRead && body.residue === wanted.stock) wanted.soldBefore ??= row.sold
  })
  const queue = useSaveQueue<Goods>({
    read: (id) => call(`${family}/${read}/${id}`),
    save: (changed) => call(`${family}/update`, changed),
    arrived: stockArrived,
  })

  const actions = [
    (row: (typeof goods)[0]) => {
      const name = `徽章${chance.between(1, 99)}`
      typed.get(row)!.name = name
      void queue.change(row.id, { name })
    },
    (row: (typeof goods)[0]) => {
      const price = chance.between(1, 5000)
      typed.get(row)!.price = price
      void queue.change(row.id, { price: (price / 100).toFixed(2) })
    },
    (row: (typeof goods)[0]) => {
      const stock = chance.between(20, 200)
      Object.assign(typed.get(row)!, { stock, soldBefore: undefined })
      void queue.change(row.id, { residue: stock })
    },
    ...Array.from({ length: 4 }, () => (row: (typeof goods)[0]) => {
      const count = chance.between(1, 5)
      if (row.residue >= count) takeStock(row, count)
    }),
  ]

  for (let steps = chance.between(5, 40); steps > 0; steps--) {
    chance.pick(actions)(chance.pick(goods))
    await settle()
    await timeline.runUntil(timeline.now() + chance.pick([5, 50, 500, 3 * second, 20 * second]), settle)
  }
  await timeline.runUntil(timeline.now() + 60 * second, settle)
  shop.weather.isBad = false
  for (const { id } of goods) void queue.settle(id)
  await settle()
  await timeline.runUntil(timeline.now() + 60 * second, settle)

  return goods.flatMap((row) => {
    const wanted = typed.get(row)!
    const faults: string[] = []
    if (row.name !== wanted.name) faults.push(`${wanted.name} is called ${row.name}`)
    if (row.price !== wanted.price) faults.push(`${wanted.name} costs ${row.price} instead of ${wanted.price}`)
    // A stock that happens to be the one there is says nothing new.
    const left = wanted.soldBefore === undefined ? row.residue : wanted.stock - (row.sold - wanted.soldBefore)
    if (row.residue !== left) faults.push(`${wanted.name} has ${row.residue} left instead of ${left}`)
    if (queue.hasFailed(row.id)) faults.push(`${wanted.name} still says that it is not saved`)
    return faults
  })
}
