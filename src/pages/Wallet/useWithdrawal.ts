import { isOutage } from '@/api/reasonText'
import { transferWallet, type Transfer } from '@/api/wallet'
import { listWalletInfo } from '@/api/walletInfo'
import { walletFlow } from '@/utils/codes'
import { toFen } from '@/utils/money'
import { sameId, type Id } from '@/utils/sameId'

async function newestWithdrawal(walletId: Id) {
  const { data } = await listWalletInfo({ walletId, type: walletFlow.withdrawal, page: 1, size: 1 })
  return { row: data?.[0] }
}

/**
 * Applies for withdrawals and says what became of each. Whatever goes wrong on the way, the statement knows whether it
 * counted: whoever has to guess withdraws twice. Web views repeat a call whose answer got lost by themselves, so that
 * even a refusal of the spent code may follow a success.
 */
export function useWithdrawal() {
  /** The newest one before an application that got no answer: it may still arrive. */
  let beforeLost: Awaited<ReturnType<typeof newestWithdrawal>> | undefined

  /** Resolves with what to tell the user; a refusal is thrown on. */
  return async function apply(walletId: Id, transfer: Transfer) {
    const before = beforeLost ?? (await newestWithdrawal(walletId))
    const hasCounted = ({ row }: typeof before) =>
      row && !sameId(row.id, before.row?.id) && toFen(row.amount) === toFen(transfer.amount)
    try {
      await transferWallet(walletId, transfer)
    } catch (reason) {
      const isLost = isOutage(reason)
      if (isLost) beforeLost = before
      const newest = await newestWithdrawal(walletId).catch(() => undefined)
      if (!newest) return '没有收到结果，请先在流水明细中确认是否已提交'
      if (!hasCounted(newest)) {
        if (!isLost) throw reason
        // The code lets only one of the two count.
        return '没有查到这笔提现，可以用原验证码再试一次'
      }
    }
    beforeLost = undefined
    return '提现申请已提交'
  }
}
