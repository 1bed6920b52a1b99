import { toastReason } from '@/api/reasonText'
import { writeClipboard } from '@/platform/clipboard'
import { toast } from '@/platform/messages'

/** For a "复制" button: says that the text is on the clipboard, or that the system refused. */
export async function copyText(text: string, tell: () => void = () => toast('复制成功')) {
  try {
    await writeClipboard(text)
    tell()
  } catch (reason) {
    toastReason(reason, '复制失败')
  }
}
