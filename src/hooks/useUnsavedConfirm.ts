import { leaveField } from '@/platform/keyboard'
import { goBack, guardUnload, onBackPress, usePage } from '@/platform/page'
import type { Sending } from './createSending'

/**
 * Asks before the user's back drops what they have changed in something that others see already. Its page may be left by
 * code without a question: after a save, and by "取消".
 */
export function useUnsavedConfirm(hasChanged: () => boolean, sending: Sending) {
  const { isOnTop } = usePage()

  /** Until the changes are saved. */
  async function ask() {
    const question = { text: '修改还没有保存，确定放弃吗？', danger: true }
    const { confirm } = await sending.ask(() => isOnTop() && hasChanged(), question)
    if (confirm && isOnTop()) await goBack()
  }

  onBackPress((by) => {
    if (by === 'code') return false
    // What was typed back is settled as it was: "18" is "18.00" again.
    leaveField()
    if (!hasChanged()) return false
    void ask()
    return true
  })

  guardUnload(hasChanged)
}
