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

  /** "missing" is in no statement yet, of "unknown" even that can't be read. A refusal is thrown on. */
  return async function apply(walletId: Id, transfer: Transfer): Promise<'counted' | 'missing' | 'unknown'> {
    const before = beforeLost ?? (await newestWithdrawal(walletId))
    const hasCounted = ({ row }: typeof before) =>
      row && !sameId(row.id, before.row?.id) && toFen(row.amount) === toFen(transfer.amount)
    try {
      await transferWallet(walletId, transfer)
    } catch (reason) {
      const isLost = isOutage(reason)
      if (isLost) beforeLost = before
      const newest = await newestWithdrawal(walletId).catch(() => undefined)
      if (!newest) return 'unknown'
      if (!hasCounted(newest)) {
        if (!isLost) throw reason
        return 'missing'
      }
    }
    beforeLost = undefined
    return 'counted'
  }
}
