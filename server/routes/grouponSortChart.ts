import { ok, route, signedIn, type Id } from '../core'
import { orderFor } from '../groupBuy/orderActions'
import { startTransfer } from '../groupBuy/transfers'

route('grouponSortChart/transOrder', signedIn, (call) =>
  ok<Id>(startTransfer(call.db, orderFor(call, call.body.orderId, 'either'), call.user).id),
)
