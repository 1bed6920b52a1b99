import { shallowReactive } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { openDialog, toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import { sendAgain } from '@/utils/sendOnce'
import { rowsMoved } from './useBusy'
import { noticeable } from './useSlowTap'

/** What is said when the server says nothing: switched on, switched off. */
export type Words = readonly [on: string, off: string]

export interface Control {
  name: string
  on: (id: Id) => Promise<ApiResponse>
  off: (id: Id) => Promise<ApiResponse>
}

/** A post can stand on a card and on its page at once: each control of a post has one request under way in all. */
const underWay = new Set<string>()
const late = shallowReactive(new Set<string>())

const keyOf = ({ name }: Control, id: Id | undefined) => `${name} ${id}`

/**
 * On a slow line its button has to show that the tap has counted, wherever it stands: whoever sees nothing taps again, and
 * takes it back. A `PillButton` is `busy` then, another one has the class `flips` and `aria-busy`.
 */
export const isAwaited = (control: Control, id: Id | undefined) => !openDialog.value && late.has(keyOf(control, id))

/** Answers whether it is on now; nothing when it stays as it was, and may be tried again at once. */
export async function flip(control: Control, id: Id | undefined, isOn: boolean | undefined, words?: Words) {
  const key = keyOf(control, id)
  if (!id || underWay.has(key)) return undefined
  underWay.add(key)
  const end = () => underWay.delete(key)
  const soon = setTimeout(() => late.add(key), noticeable)
  try {
    const { message } = await sendAgain(() => (isOn ? control.off(id) : control.on(id)))
    setTimeout(end, rowsMoved)
    if (words) toast(message || words[isOn ? 1 : 0])
    return !isOn
  } catch (reason) {
    end()
    toastTimeout(reason, '操作失败')
    return undefined
  } finally {
    clearTimeout(soon)
    late.delete(key)
  }
}
