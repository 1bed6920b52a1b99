import { toastTimeout } from '@/api/reasonText'
import { toast } from '@/platform/messages'
import { useBusy } from './useBusy'

/** A button that sends: once at a time, and only when nothing is wrong. After a refusal all stays as it is. `rest` as for `useBusy`. */
export function useSubmit(send: () => Promise<unknown>, mistake = () => '', rest = 0) {
  const { busy, run } = useBusy()

  const submit = () =>
    run(async () => {
      const wrong = mistake()
      if (wrong) return toast(wrong)
      await send().catch((reason) => {
        console.warn('Not done', reason)
        toastTimeout(reason)
      })
    }, rest)

  return { busy, submit }
}
