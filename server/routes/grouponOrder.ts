import type { GrouponOrder } from '../../src/api/grouponOrder'
import { paymentAnswer } from '../commerce/payments'
import { ok, route, signedIn } from '../core'
import { createOrders, proposeOrders } from '../groupBuy/ordering'

route('grouponOrder/confirm', signedIn, (call) => ok<GrouponOrder[]>(proposeOrders(call, call.user, call.body)))

route('grouponOrder/create', signedIn, (call) =>
  ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(createOrders(call, call.user, call.sent)), '下单成功'),
)
