import { isOutage } from '@/api/reasonText'
import { transferWallet, type Transfer } from '@/api/wallet'
import { listWalletInfo } from '@/api/walletInfo'
import { walletFlow } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

async function newestWithdrawal(walletId: Id) {
  const { data } = await listWalletInfo({ walletId, type: walletFlow.withdrawal, page: 1, size: 1 })
  return String(data?.[0]?.id)
}

/**
 * Sends an application and answers what to tell of it. When the answer gets lost, the statement says whether it counted:
 * whoever has to guess withdraws twice. A refusal is thrown on.
 */
export async function applyForWithdrawal(walletId: Id, transfer: Transfer) {
  const before = await newestWithdrawal(walletId)
  try {
    await transferWallet(walletId, transfer)
  } catch (reason) {
    if (!isOutage(reason)) throw reason
    const after = await newestWithdrawal(walletId).catch(() => undefined)
    if (!after) return '没有收到结果，请先在流水明细中确认是否已提交'
    // It may still arrive; the code then lets only one of the two count.
    if (after === before) return '没有查到这笔提现，可以用原验证码再试一次'
  }
  return '提现申请已提交'
}
