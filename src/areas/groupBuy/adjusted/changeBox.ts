import {
  getOneGrouponGoodsMaster,
  selectGrouponGoodsMaster,
  updateGrouponGoodsMaster,
  type GrouponGoods,
} from '@/api/grouponGoodsMaster'
import { updateGrouponGoodsType } from '@/api/grouponGoodsType'
import { shelf } from '@/utils/codes'
import { eachOf } from '@/utils/eachOf'
import { toFen, type Fen } from '@/utils/money'
import { sameId, type Id } from '@/utils/sameId'
import { selectCategories } from '../categories'

export interface BoxValues {
  name: string
  /** Yuan. */
  averagePrice: number
}

const goodsAtOnce = 6

async function readBox(grouponId: Id, id: Id) {
  const read = (status: number) =>
    selectGrouponGoodsMaster({ grouponId, typeId: id, status, page: 1, size: 1000 }).then(({ data }) => data ?? [])
  const [boxes, ...sides] = await Promise.all([selectCategories(grouponId), read(shelf.onSale), read(shelf.waiting)])
  const box = boxes.data?.find((one) => sameId(one.id, id))
  if (!box) throw new Error('分盒已被删除')
  return { box, goods: sides.flat() }
}

/** A price set on the goods as it is by now: whoever changes something else of it meanwhile keeps that. */
async function setPrice(id: Id, price: Fen) {
  const { data: goods } = await getOneGrouponGoodsMaster(id)
  await updateGrouponGoodsMaster({ ...goods, price: price / 100 })
}

/**
 * Gives a box another name or average; what each of its goods costs more or less than that stays, so their prices follow.
 * After a failure the function may be called again, also with other values: it remembers what the goods differed by and
 * sends what is missing. Answers what is wrong with the average, if anything.
 */
export function boxChange(grouponId: Id, id: Id) {
  let adjustments = new Map<string, Fen>()

  return async ({ name, averagePrice }: BoxValues): Promise<string> => {
    const { box, goods } = await readBox(grouponId, id)
    const before = toFen(box.averagePrice)
    const average = toFen(averagePrice)
    const adjustmentOf = ({ id: goodsId, price }: GrouponGoods) =>
      // Without a price of its own a goods costs the average.
      adjustments.get(String(goodsId)) ?? (String(price ?? '') ? toFen(price) - before : 0)
    const found = new Map(goods.map((one) => [String(one.id), adjustmentOf(one)]))
    if ([...found.values()].some((adjustment) => average + adjustment < 0)) return '均价无法低于调价'

    adjustments = found
    if (name !== box.name || average !== before) {
      await updateGrouponGoodsType({ ...box, grouponId, name, averagePrice })
    }
    const priceOf = (one: GrouponGoods) => average + found.get(String(one.id))!
    // One that fails keeps none of the others back.
    const failures: unknown[] = []
    await eachOf(
      goods.filter((one) => toFen(one.price) !== priceOf(one)),
      goodsAtOnce,
      (one) => setPrice(one.id, priceOf(one)).catch((reason) => void failures.push(reason)),
    )
    if (failures.length) throw failures[0]
    return ''
  }
}
