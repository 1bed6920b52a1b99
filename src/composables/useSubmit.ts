import { toast } from '@/platform/messages'
import { useBusy } from './useBusy'

/** A form's button: says what is wrong, else sends, once at a time. After a refusal the form stays as it is. */
export function useSubmit(mistake: () => string, send: () => Promise<unknown>) {
  const { busy, run } = useBusy()

  const submit = () =>
    run(async () => {
      const wrong = mistake()
      if (wrong) return toast(wrong)
      // The request layer has told the user.
      await send().catch((reason) => console.warn('The form was not accepted', reason))
    })

  return { busy, submit }
}
