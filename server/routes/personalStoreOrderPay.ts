import { failPayment, findPayment } from '../commerce/payments'
import { ok, route, signedIn } from '../core'
import { release, storeTransfers } from '../store/transfers'

/** Whoever gave up paying for a hand-over holds it no longer. */
route('personalStoreOrderPay/payFail', signedIn, ({ db, user, body }) => {
  const payment = findPayment(db, body.tradeNo)
  failPayment(payment, user.id)
  // The app reports each failure twice, first to the payments of group-buys, which know nothing of stores.
  for (const { kind, id } of payment?.status === 'failed' ? payment.targets : []) {
    const transfer = kind === 'storeTransfer' ? db(storeTransfers).find(id) : undefined
    if (transfer?.heldBy === user.id) release(transfer)
  }
  return ok()
})
