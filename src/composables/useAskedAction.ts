import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { confirmDialog, toast, type DialogOptions } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { useBusy } from './useBusy'

export interface AskedAction<Data> extends DialogOptions {
  /** Asked first, where the step can't be taken back. */
  question?: string
  call: () => Promise<ApiResponse<Data>>
  /** Said after success; the server's own words where the page has none. */
  done?: string | ((answer: ApiResponse<Data>) => string)
  /** What follows: a reload, a payment, another page. Only while the user is still here. */
  then?: (answer: ApiResponse<Data>) => unknown
  /** It follows wherever the user is by then: it opens and closes no page, and a list must not show what was. */
  always?: boolean
  /** What follows a failure: refused, somebody else was faster; without an answer it may have been done. */
  failed?: () => unknown
  /** As for `useBusy`, where the page can do more than one thing. */
  deed?: string
}

/**
 * Question, call, toast, follow-up: each deed once at a time. Whoever has gone on meanwhile is left in peace. `rest` as
 * for `useBusy`.
 */
export function useAskedAction(rest = 0) {
  const { isOnTop } = usePage()
  const { busy, isDoing, run } = useBusy()

  const act = <Data>({ question, call, done, then, always, failed, deed, ...dialog }: AskedAction<Data>) =>
    run(
      async () => {
        if (question && !(await confirmDialog(question, dialog))) return
        if (!isOnTop()) return
        const answer = await call().catch(toastTimeout)
        if (!answer) return void failed?.()
        const said = typeof done === 'function' ? done(answer) : (done ?? answer.message)
        if (said) toast(said)
        if (always || isOnTop()) await then?.(answer)
      },
      rest,
      deed,
    )

  return { busy, isDoing, act }
}
