import type { PersonalStoreOrder } from '@/api/personalStoreOrder'
import { storeOrderState } from '@/utils/codes'
import { dueOf, sumOf, toFen, type Fen } from '@/utils/money'
import { isNodePaid } from './states'

/** What has come for an order so far. */
export const paidFor = ({ orderPays }: Pick<PersonalStoreOrder, 'orderPays'>) =>
  sumOf(orderPays?.filter(isNodePaid), ({ payAmount }) => toFen(payAmount))

type Amounts = Pick<PersonalStoreOrder, 'status' | 'goodsAmount' | 'postageAmount' | 'couponAmount' | 'orderPays'>

/** What an order costs now; nothing where nothing is due. */
export function dueNow({ status, goodsAmount, postageAmount, couponAmount, orderPays }: Amounts): Fen | undefined {
  if (status === storeOrderState.unpaid)
    return dueOf(toFen(goodsAmount) + toFen(postageAmount), toFen(couponAmount) + paidFor({ orderPays }))
  if (status === storeOrderState.restDue)
    return sumOf(orderPays, (node) => (isNodePaid(node) ? 0 : toFen(node.totalAmount)))
  return undefined
}
