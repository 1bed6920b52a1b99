import { toastTimeout } from '@/api/reasonText'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'

interface Opening {
  /** What it is called: "拼团". */
  word: string
  hasUnsaved: () => boolean
  /** Asked after a failure. */
  isDraft: () => Promise<boolean>
  /** Leads to its page. */
  open: () => Promise<unknown>
}

/** How the way to a new shop ends: at its page, also where the answer that it is open got lost. */
export function useOpening({ word, hasUnsaved, isDraft, open }: Opening) {
  const { isOnTop } = usePage()

  /** Whoever has changed something after it had opened must not take it for saved: buyers pay by what holds. */
  async function opened() {
    toast(hasUnsaved() ? `${word}已发布，刚才的修改没有保存` : '发布成功')
    if (isOnTop()) await open()
  }

  /** What sells is no draft again, and takes no other payee. */
  async function failed(reason: unknown) {
    if (await isDraft().catch(() => true)) return toastTimeout(reason)
    await opened()
  }

  return { opened, failed }
}
