import { computed, shallowReactive } from 'vue'
import { doubleTap } from '@/platform/doubleTap'

/**
 * After rows have moved beneath the finger, or a button has turned into its opposite: the second half of a double tap
 * would hit the next one, or undo the first.
 */
export const rowsMoved = doubleTap

const everything = ''

/**
 * One run at a time: a second tap while the first is under way, or `rest` milliseconds after it, does nothing. Where one
 * lock guards several things, `deed` says what is done, and in a list to whom: "提醒支付 17". The same deed twice counts
 * once, another one goes out beside it.
 */
export function useBusy() {
  const underWay = shallowReactive(new Set<string>())
  let resting: ReturnType<typeof setTimeout> | undefined

  async function run<Result>(work: () => Promise<Result>, rest = 0, deed = everything): Promise<Result | undefined> {
    if (underWay.has(everything) || underWay.has(deed) || (deed === everything && underWay.size)) return
    underWay.add(deed)
    try {
      return await work()
    } finally {
      underWay.delete(deed)
      if (rest) {
        underWay.add(everything)
        clearTimeout(resting)
        resting = setTimeout(() => underWay.delete(everything), rest)
      }
    }
  }

  return { busy: computed(() => underWay.size > 0), isDoing: (deed: string) => underWay.has(deed), run }
}
