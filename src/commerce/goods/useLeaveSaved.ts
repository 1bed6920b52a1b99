import { useBusy } from '@/composables/useBusy'
import type { Sending } from '@/hooks/createSending'
import { leaveField } from '@/platform/keyboard'
import { goBack, onBackPress, usePage } from '@/platform/page'
import { wait } from '@/platform/wait'

/** How long a page waits for its last save before it asks, ms. */
const patience = 1000

/**
 * What is edited in place is saved when its field is left, often by the very tap that leaves the page. So the page stays
 * until the server has everything, and asks when that takes long or fails.
 */
export function useLeaveSaved(hasUnsaved: () => boolean, saveAll: () => Promise<unknown>, sending: Sending) {
  const { isOnTop } = usePage()
  const { run } = useBusy()

  /** Goes on once nothing can be lost, or when that is what the user wants. */
  const leave = (go: () => Promise<unknown>) =>
    run(async () => {
      leaveField()
      if (hasUnsaved()) await Promise.race([saveAll(), wait(patience)])
      if (!isOnTop() || (hasUnsaved() && !(await mayLeave()))) return
      await go()
    })

  /** Or everything has arrived before the user answers. */
  async function mayLeave() {
    const { confirm, dismissed } = await sending.ask(() => isOnTop() && hasUnsaved(), {
      text: '有修改还没有保存，确定离开吗？',
      cancelText: '继续编辑',
      confirmText: '离开',
    })
    return confirm || (dismissed && isOnTop() && !hasUnsaved())
  }

  onBackPress((by) => {
    if (by === 'code') return false
    leaveField()
    if (!hasUnsaved()) return false
    void leave(goBack)
    return true
  })

  return { leave }
}
