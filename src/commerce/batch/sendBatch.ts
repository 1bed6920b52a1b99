import { mayBeDone } from '@/api/reasonText'
import { confirmDialog, toast } from '@/platform/messages'

/**
 * Sends one change for many rows, once that has been confirmed. 'unsure' when no answer came: it may have been done, and
 * a second try could add the same again, so the page has to look first. Refused, one of the rows may be gone: `refused`
 * reads them again, or every further try would fail as well.
 */
export async function sendBatch(
  send: () => Promise<unknown>,
  refused: () => unknown,
): Promise<'done' | 'unsure' | undefined> {
  if (!(await confirmDialog('一经确认更改，即不可撤销', { danger: true, cancelText: '再想想' }))) return undefined
  try {
    await send()
  } catch (error) {
    console.warn('批量修改失败:', error)
    if (!mayBeDone(error)) return void refused()
    toast('网络异常，请先确认是否已修改')
    return 'unsure'
  }
  toast('修改成功')
  return 'done'
}
