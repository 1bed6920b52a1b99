import { computed, shallowRef } from 'vue'
import { changed, changeStored, storedList, type StoredChange } from '@/utils/changeStored'

interface VoucherCalls {
  /** The record's field as it is on the server. */
  read: () => Promise<unknown>
  write: (text: string) => Promise<unknown>
  /** Follows what has been saved, or what there is after all. */
  saved: (text: string) => void
}

const isAddress = (entry: unknown): entry is string => typeof entry === 'string' && entry !== ''

/** What the first list has more than the second. */
function extra(list: readonly string[], others: readonly string[]) {
  const rest = [...others]
  return list.filter((image) => !rest.includes(image) || !rest.splice(rest.indexOf(image), 1))
}

/** The pictures that prove a payment. Both sides of an order add to them: only what one of them changes is sent. */
export function useVouchers(field: () => unknown, { read, write, saved }: VoucherCalls) {
  /** On its way to the server it shows as if it were there: who misses a picture sends it again. */
  const pending = shallowRef<StoredChange<string>[]>([])
  const images = computed(() =>
    pending.value.reduce(changed<string>, storedList(field(), '付款凭证图片解析失败').filter(isAddress)),
  )

  async function change(list: string[]) {
    const steps: StoredChange<string>[] = [
      ...extra(images.value, list).map((remove) => ({ remove })),
      ...extra(list, images.value).map((add) => ({ add })),
    ]
    pending.value = [...pending.value, ...steps]
    const { text } = await changeStored({ read, write }, ...steps)
    if (text !== undefined) saved(text)
    pending.value = pending.value.filter((step) => !steps.includes(step))
  }

  return { images, change }
}
