import type { ChatPlace } from '../chat/rules'
import { payNode, type GroupOrderNode } from './orders'
import { tellSellers } from './tell'

/** A payment is complete: its money has come, or a coupon covers all of it. Answers the order, if it wanted that. */
export function completePayment(place: ChatPlace, node: GroupOrderNode) {
  const order = payNode(place, node)
  if (order) tellSellers(place, order, '有新的付款订单')
  return order
}
