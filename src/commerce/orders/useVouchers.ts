import { computed, ref } from 'vue'
import { isOutage, toastTimeout } from '@/api/reasonText'
import { changeStored, storedList } from '@/utils/changeStored'

interface VoucherCalls {
  /** The record's field as it is on the server. */
  read: () => Promise<unknown>
  write: (text: string) => Promise<unknown>
  /** Follows what has been saved, or what there is after all. */
  saved: (text: string) => void
}

const isAddress = (entry: unknown): entry is string => typeof entry === 'string' && entry !== ''

/** The pictures that prove a payment. Both sides of an order add to them: only what one of them changes is sent. */
export function useVouchers(field: () => unknown, { read, write, saved }: VoucherCalls) {
  /** What was put back looks as it did before the change. */
  const putBack = ref(0)
  const images = computed(() => {
    void putBack.value
    return storedList(field()).filter(isAddress)
  })

  async function change(list: string[]) {
    const before = images.value
    const added = list.filter((image) => !before.includes(image)).map((add) => ({ add }))
    const removed = before.filter((image) => !list.includes(image)).map((remove) => ({ remove }))
    try {
      for (const step of [...removed, ...added]) saved(await changeStored({ read, write }, step))
    } catch (reason) {
      toastTimeout(reason)
      putBack.value++
      // It may have arrived: what the other side sees is what has to stand here.
      if (isOutage(reason)) await read().then((text) => saved(String(text ?? '')), () => undefined) // prettier-ignore
    }
  }

  return { images, change }
}
