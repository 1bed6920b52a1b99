import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { transferWallet, type Transfer } from '@/api/wallet'
import { listWalletInfo } from '@/api/walletInfo'
import { walletFlow } from '@/utils/codes'
import { toFen } from '@/utils/money'
import { sameId, type Id } from '@/utils/sameId'

/** Nothing when the statement can't be read: money goes out without it. */
async function newestWithdrawal(walletId: Id) {
  const query = { walletId, type: walletFlow.withdrawal, page: 1, size: 1 }
  const answer = await quietly(() => listWalletInfo(query)).catch(() => undefined)
  return answer && { row: answer.data?.[0] }
}

/**
 * Applies for withdrawals and says what became of each. Whatever goes wrong on the way, the statement knows whether it
 * counted: whoever has to guess withdraws twice. Web views repeat a call whose answer got lost by themselves, so that
 * even a refusal of the spent code may follow a success.
 */
export function useWithdrawal() {
  /** An application that got no answer may still arrive. The newest one before it tells that only of a try with its code. */
  let lost: { authCode: string; before: Awaited<ReturnType<typeof newestWithdrawal>> } | undefined

  /** "missing" is in no statement yet, of "unknown" even that can't be read. A refusal is thrown on. */
  return async function apply(walletId: Id, transfer: Transfer): Promise<'counted' | 'missing' | 'unknown'> {
    const { authCode, amount } = transfer
    const before = lost?.authCode === authCode ? lost.before : await newestWithdrawal(walletId)
    try {
      await transferWallet(walletId, transfer)
    } catch (reason) {
      const isLost = isOutage(reason)
      if (isLost) lost = { authCode, before }
      const now = before && (await newestWithdrawal(walletId))
      const hasCounted = now?.row && !sameId(now.row.id, before?.row?.id) && toFen(now.row.amount) === toFen(amount)
      if (!hasCounted) {
        if (!isLost) throw reason
        return now ? 'missing' : 'unknown'
      }
    }
    lost = undefined
    return 'counted'
  }
}
