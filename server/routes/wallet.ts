import type { Wallet } from '../../src/api/wallet'
import { balanceOf, checkOwnWallet, walletOf } from '../account/wallets'
import { readIdentity, withdraw } from '../account/withdraw'
import { ok, route, signedIn } from '../core'

route('wallet/getByUserId', signedIn, (call) =>
  ok<Wallet>({ ...walletOf(call, call.user), balance: balanceOf(call, call.user) / 100 }),
)

route('wallet/sendVerifyCode/:id', signedIn, ({ user, params, sent, sms }) => {
  checkOwnWallet(user, params.id)
  sms.send('提现', readIdentity(sent))
  return ok(null, '验证码已发送')
})

route('wallet/transfer/:id', signedIn, (call) => {
  checkOwnWallet(call.user, call.params.id)
  withdraw(call, call.body)
  return ok(null, '提现申请已提交')
})
