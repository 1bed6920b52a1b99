import {
  getOneGrouponGoodsMaster,
  selectGrouponGoodsMaster,
  updateGrouponGoodsMaster,
  type GrouponGoods,
} from '@/api/grouponGoodsMaster'
import { updateGrouponGoodsType, type GrouponGoodsType } from '@/api/grouponGoodsType'
import { isOutage } from '@/api/reasonText'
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

/**
 * Gives a box another name or average; what each of its goods costs more or less than that stays, so their prices follow.
 * After a failure the function may be called again, also with other values: it remembers what the goods differed by and
 * sends what is missing. What was left as it was shown stays as others may have changed it since. Answers what is wrong,
 * if anything.
 */
export function boxChange(grouponId: Id, shown: GrouponGoodsType) {
  let adjustments = new Map<string, number>()
  let hasSent = false

  return async (values: BoxValues): Promise<string> => {
    const { box, goods } = await readBox(grouponId, shown.id)
    if (!box) return '分盒已被删除'
    const name = !hasSent && values.name === shown.name ? box.name : values.name
    const isAverageLeft = !hasSent && values.averagePrice === rounded(shown.averagePrice)
    const averagePrice = isAverageLeft ? rounded(box.averagePrice) : values.averagePrice
    const priced = goods.map((one) => {
      const read = readAdjustedGoods(one, box.averagePrice)
      const adjustPrice = adjustments.get(String(one.id)) ?? read.adjustPrice
      return { ...repriceAdjustedGoods({ ...read, adjustPrice }, averagePrice), before: rounded(one.price) }
    })
    if (averagePrice < smallestAverage(priced)) return '均价无法低于调价'

    adjustments = new Map(priced.map((one) => [String(one.id), one.adjustPrice]))
    if (name !== box.name || averagePrice !== rounded(box.averagePrice)) {
      hasSent = true
      await updateGrouponGoodsType({ ...box, grouponId, name, averagePrice })
    }
    // One that is refused keeps none of the others back; without a line they would all run out of time.
    const failures: unknown[] = []
    await eachOf(
      priced.filter(({ price, before }) => price !== before),
      goodsAtOnce,
      async (one) => {
        if (failures.some(isOutage)) return
        await setPrice(one.id, one.price).catch((reason) => failures.push(reason))
      },
    )
    if (failures.length) throw failures[0]
    return ''
  }
}
