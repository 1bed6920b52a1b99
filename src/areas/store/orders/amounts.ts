import type { PersonalStoreOrder } from '@/api/personalStoreOrder'
import { storeOrderState } from '@/utils/codes'
import { dueOf, sumOf, toFen, type Fen } from '@/utils/money'
import { isNodePaid } from './states'

type Amounts = Pick<PersonalStoreOrder, 'status' | 'goodsAmount' | 'postageAmount' | 'couponAmount' | 'orderPays'>

/** What an order costs now; nothing where nothing is due. */
export function dueNow({ status, goodsAmount, postageAmount, couponAmount, orderPays }: Amounts): Fen | undefined {
  if (status === storeOrderState.unpaid) return dueOf(toFen(goodsAmount) + toFen(postageAmount), toFen(couponAmount))
  if (status === storeOrderState.restDue)
    return sumOf(orderPays, (node) => (isNodePaid(node) ? 0 : toFen(node.totalAmount)))
  return undefined
}
