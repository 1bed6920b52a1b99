import { writeClipboard } from '@/platform/clipboard'
import { toast } from '@/platform/messages'

/** For a "复制" button: says that the text is on the clipboard, or that the system refused. */
export async function copyText(text: string, tell: () => void = () => toast('复制成功')) {
  try {
    await writeClipboard(text)
    tell()
  } catch (reason) {
    // The system's own words are English, and for developers.
    console.warn('Not copied', reason)
    toast('复制失败')
  }
}
