import { computed, watch } from 'vue'
import { quietly } from '@/api/quietly'
import { getWalletByUserId, type Wallet } from '@/api/wallet'
import { useRecord } from '@/composables/useRecord'
import { onAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { onPageShow } from '@/platform/page'
import { toFen } from '@/utils/money'

/** The signed-in user's wallet, read anew whenever money may have moved. */
export function useWallet() {
  const { data: wallet, state, reason, reload } = useRecord(getWalletByUserId)
  onPageShow(({ returning }) => returning && reload())
  onAppEvent('wallet-changed', () => quietly(reload))

  /** For what needs the wallet: waits until it has come, and asks again after a failure. Somebody may really have none. */
  async function whenKnown(): Promise<Wallet | undefined> {
    if (state.value === 'failed') void reload()
    if (state.value === 'loading') {
      await new Promise<void>((resolve) => {
        watch(state, () => resolve(), { once: true })
      })
    }
    if (state.value === 'failed') {
      if (reason.value) toast(reason.value)
      throw new Error('The wallet is not known')
    }
    return wallet.value ?? undefined
  }

  return { wallet, balance: computed(() => toFen(wallet.value?.balance)), state, reload, whenKnown }
}
