import type { WalletInfo } from '../../src/api/walletInfo'
import { statementOf } from '../account/statement'
import { checkOwnWallet } from '../account/wallets'
import { ok, page, route, signedIn } from '../core'

route('walletInfo/list', signedIn, (call) => {
  checkOwnWallet(call.user, call.body.walletId)
  return ok<WalletInfo[]>(page(statementOf(call, call.user, call.body.type), call.body))
})
