import { effectScope } from 'vue'
import { takeStock } from '../../server/commerce/stock'
import { groupCatalogue } from '../../server/groupBuy/catalogue'
import { groupBuyNamed } from '../../server/groupBuy/groupBuys'
import { storeCatalogue } from '../../server/store/catalogue'
import { storeNamed } from '../../server/store/stores'
import { stallCatalogue } from '../../server/stall/catalogue'
import { stallNamed } from '../../server/stall/stalls'
import type { Catalogue } from '../../server/commerce/catalogue'
import type { Db } from '../../server/core'
import type { Goods, GoodsSpecification } from '@/api/goods'
import type { ApiResponse } from '@/api/request'
import { useGoodsLists } from '@/commerce/goods/useGoodsLists'
import { useSpecificationList } from '@/commerce/specifications/useSpecificationList'
import { toFen } from '@/utils/money'
import { createStory, second } from './story'

interface Place {
  family: string
  read: string
  catalogue: Catalogue
  shop: (db: Db) => { id: number; ownerId: number }
}

/** Group-buys, stalls and stores run on the same rules; each evening is spent in one of them. */
const places: Place[] = [
  {
    family: 'grouponGoods',
    read: 'getOne',
    catalogue: groupCatalogue,
    shop: (db) => groupBuyNamed(db, '星海第三弹徽章拼团'),
  },
  {
    family: 'boothGoods',
    read: 'getOne',
    catalogue: stallCatalogue,
    shop: (db) => stallNamed(db, '林小满的抽屉'),
  },
  {
    family: 'personalStoreGoods',
    read: 'select',
    catalogue: storeCatalogue,
    shop: (db) => storeNamed(db, '小满的谷子铺'),
  },
]

/** More than anybody buys in an evening: a stock that ends at 0 forgets how much was taken off it. */
const plenty = 2000

/**
 * An evening in an open shop: its seller corrects names, prices and stocks, of goods and of specifications, while members
 * buy. Then the network is good again. Everything follows from the seed. Answers what a person would complain about.
 */
export async function playSchedule(seed: number, settle: () => Promise<unknown>) {
  const shop = createStory(seed, settle)
  const { chance, timeline } = shop
  const { family, read, catalogue, shop: place } = chance.pick(places)
  const { id: shopId, ownerId } = place(shop.db)
  const call = shop.lineOf(ownerId, undefined, /update$/)
  const ask = async <Data>(path: string, body?: unknown) =>
    ({ data: await call<Data>(path, body) }) as ApiResponse<Data>

  const goods = shop.db(catalogue.goods).filter((row) => row.shopId === shopId && row.status === 1)
  const specifications = shop
    .db(catalogue.specifications)
    .filter(({ goodsId }) => goods.some(({ id }) => id === goodsId))
  const { goodsId: masterId } = specifications[0]!
  const { categoryId: typeId } = goods[0]!

  const scope = effectScope()
  const [shelf, kinds] = scope.run(() => [
    useGoodsLists<Goods>(shopId, {
      pageSize: 1000,
      categories: async () => ({ data: [{ id: typeId, name: '' }] }) as ApiResponse<{ id: number; name: string }[]>,
      select: (query) => ask(`${family}Master/select`, { ...query, [catalogue.shopField]: shopId }),
      read: (id) => ask(`${family}Master/${read}/${id}`),
      update: (row) => ask(`${family}Master/update`, row),
    }),
    useSpecificationList<GoodsSpecification>({
      select: (page) => ask(`${family}Spec/select`, { masterId, ...page }),
      update: (row) => ask(`${family}Spec/update`, row),
    }),
  ])!
  const goodsList = shelf.listOf(1, typeId)

  const edited = [
    ...goods
      .filter((row) => row.categoryId === typeId && row.boundTo === undefined && row.id !== masterId)
      .slice(0, 3)
      .map((row) => ({
        row,
        card: () => goodsList.find(row.id),
        save: (part: object, pieces?: number) => shelf.save(goodsList, row.id, part, pieces),
        settle: () => shelf.settle(row.id),
        hasFailed: () => shelf.hasFailed(row.id),
      })),
    ...specifications
      .filter(({ goodsId }) => goodsId === masterId)
      .slice(0, 3)
      .map((row) => ({
        row,
        card: () => kinds.list.find(row.id),
        save: (part: object, pieces?: number) => kinds.save(row.id, part, pieces),
        settle: () => kinds.queue.settle(row.id),
        hasFailed: () => kinds.queue.hasFailed(row.id),
      })),
  ].map((one) => {
    one.row.residue = plenty
    const { name, price, sold } = one.row
    return { ...one, wanted: { name, price, pieces: plenty + sold } }
  })
  type Edited = (typeof edited)[0]

  /** The seller reads the old stock off the card and types a new one over it. */
  function typeStock({ card, save, wanted }: Edited) {
    const shown = card()?.residue
    if (shown === undefined) return
    const pieces = chance.between(-20, 50)
    wanted.pieces += pieces
    void save({ residue: Number(shown) + pieces }, pieces)
  }
  function typeName({ save, wanted }: Edited) {
    wanted.name = `徽章${chance.between(1, 99)}`
    void save({ name: wanted.name })
  }
  function typePrice({ save, wanted }: Edited) {
    const price = (chance.between(1, 5000) / 100).toFixed(2)
    wanted.price = toFen(price)
    void save({ price })
  }
  const buy = ({ row }: Edited) => takeStock(row, chance.between(1, 5))
  const look = () => void chance.pick([goodsList, kinds.list]).renew()
  const actions = [typeStock, typeStock, typeName, typePrice, buy, buy, buy, buy, look]

  void kinds.list.refresh()
  for (let steps = chance.between(5, 40); steps > 0; steps--) {
    chance.pick(actions)(chance.pick(edited))
    await settle()
    await timeline.runUntil(timeline.now() + chance.pick([5, 50, 500, 3 * second, 20 * second]), settle)
  }
  const quiet = () => timeline.runUntil(timeline.now() + 60 * second, settle)
  await quiet()
  shop.weather.isBad = false
  for (const one of edited) void one.settle()
  for (const list of [goodsList, kinds.list]) if (!list.loaded.value) void list.refresh()
  await settle()
  await quiet()
  for (const one of edited) typeName(one)
  await settle()
  await quiet()
  scope.stop()

  return edited.flatMap(({ row, card, wanted, hasFailed }) => {
    const faults: string[] = []
    if (row.name !== wanted.name) faults.push(`${wanted.name} is called ${row.name}`)
    if (row.price !== wanted.price) faults.push(`${wanted.name} costs ${row.price} instead of ${wanted.price}`)
    const pieces = row.residue + row.sold
    if (pieces !== wanted.pieces) faults.push(`${wanted.name} has ${pieces} pieces instead of ${wanted.pieces}`)
    const shown = card()?.residue
    if (shown !== row.residue) faults.push(`${wanted.name} shows ${shown} and has ${row.residue}`)
    if (hasFailed()) faults.push(`${wanted.name} still says that it is not saved`)
    return faults
  })
}
