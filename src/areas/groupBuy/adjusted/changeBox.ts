import {
  getOneGrouponGoodsMaster,
  selectGrouponGoodsMaster,
  updateGrouponGoodsMaster,
  type GrouponGoods,
} from '@/api/grouponGoodsMaster'
import { updateGrouponGoodsType, type GrouponGoodsType } from '@/api/grouponGoodsType'
import { isOutage, mayBeDone } from '@/api/reasonText'
import { rounded } from '@/commerce/goods/adjustment'
import { shelf } from '@/utils/codes'
import { eachOf } from '@/utils/eachOf'
import { sameId, type Id } from '@/utils/sameId'
import { selectCategories } from '../categories'
import { readAdjustedGoods, repriceAdjustedGoods, smallestAverage } from './priceRule'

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
  return { box: boxes.data?.find((one) => sameId(one.id, id)), goods: sides.flat() }
}

/** A price set on the goods as it is by now: whoever changes something else of it meanwhile keeps that. */
async function setPrice(id: Id, price: GrouponGoods['price']) {
  const { data: goods } = await getOneGrouponGoodsMaster(id)
  await updateGrouponGoodsMaster({ ...goods, price })
}

type Behind = Map<string, { price: number; adjustPrice: number }>
/** By box, the goods that may still have to follow its average: what they cost, and what they differed by. */
const behindIn = new Map<string, Behind>()

/** Whether a change of the box has failed so that some prices may be the old ones. */
export const arePricesBehind = (boxId: Id) => Boolean(behindIn.get(String(boxId))?.size)

/**
 * Gives a box another name or average; what each of its goods costs more or less than that stays, so their prices follow.
 * After a failure the next change, also one with other values or from another page, goes on from what the goods differed
 * by, but for those that were repriced since. What was left as it was shown stays as others may have changed it since.
 * Answers what is wrong, if anything.
 */
export function boxChange(grouponId: Id, shown: GrouponGoodsType) {
  let hasSent = false

  return async (values: BoxValues): Promise<string> => {
    const { box, goods } = await readBox(grouponId, shown.id)
    if (!box) return '分盒已被删除'
    const name = !hasSent && values.name === shown.name ? box.name : values.name
    const isAverageLeft = !hasSent && values.averagePrice === rounded(shown.averagePrice)
    const averagePrice = isAverageLeft ? rounded(box.averagePrice) : values.averagePrice
    const known: Behind = behindIn.get(String(box.id)) ?? new Map()
    const priced = goods.map((one) => {
      const before = rounded(one.price)
      const read = readAdjustedGoods(one, box.averagePrice)
      const left = known.get(String(one.id))
      const adjustPrice = left?.price === before ? left.adjustPrice : read.adjustPrice
      return { ...repriceAdjustedGoods({ ...read, adjustPrice }, averagePrice), before }
    })
    if (averagePrice < smallestAverage(priced)) return '均价无法低于调价'

    const late = priced.filter(({ id, price, before }) => price !== before || known.has(String(id)))
    const behind: Behind = new Map(
      late.map(({ id, before: price, adjustPrice }) => [String(id), { price, adjustPrice }]),
    )
    const remember = () => behindIn.set(String(box.id), behind)
    if (name !== box.name || averagePrice !== rounded(box.averagePrice)) {
      hasSent = true
      await updateGrouponGoodsType({ ...box, grouponId, name, averagePrice }).catch((reason) => {
        if (mayBeDone(reason)) remember()
        throw reason
      })
    }
    remember()
    // One that is refused keeps none of the others back; without a line they would all run out of time.
    const failures: unknown[] = []
    await eachOf(late, goodsAtOnce, async ({ id, price, before }) => {
      if (failures.some(isOutage)) return
      try {
        if (price !== before) await setPrice(id, price)
        behind.delete(String(id))
      } catch (reason) {
        failures.push(reason)
      }
    })
    if (failures.length) throw failures[0]
    return ''
  }
}
