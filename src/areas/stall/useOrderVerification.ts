import { getOneBoothOrder, verifyBoothOrder, type BoothOrder } from '@/api/boothOrder'
import { quietly } from '@/api/quietly'
import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { confirmDialog, toast, toastSuccess, withOverlay } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { scanCode } from '@/platform/scanner'
import { wait } from '@/platform/wait'
import { stallOrderState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** How a scan ended. `left`: closed without a code; `declined`: the seller thought better of it. */
export type Verification = 'left' | 'noCamera' | 'invalid' | 'declined' | 'refused' | 'verified'

interface VerificationTips {
  /** Said where a code is none of an order. */
  invalid?: string
  /** A code has been read. */
  scanned?: () => void
  /** An order was handed out, or was already: whatever else is shown of it may be old. Its id stands in most codes. */
  changed?: (orderId: Id | undefined, part: Partial<BoothOrder>) => unknown
}

type OrderCode = { orderType?: string; id?: Id; code: string }

function readOrderCode(text: string): OrderCode | undefined {
  try {
    const payload = JSON.parse(text) as OrderCode | null
    return payload?.code ? payload : undefined
  } catch {
    return undefined
  }
}

/** So long the question waits for the number that it names, in ms. */
const patience = 3000

/** "2号", as sellers call it: the code of one order may be scanned on the page of another. Empty when it can't be read. */
async function nameOf({ orderType, id }: OrderCode) {
  // The code of a stall has the stall's id.
  if (orderType !== 'StallOrder' || id === undefined) return ''
  const reading = quietly(() => getOneBoothOrder(id)).catch(() => undefined)
  const answer = await withOverlay('加载中', () => Promise.race([reading, wait(patience)]))
  return answer?.data.serialNo ? `${answer.data.serialNo}号` : ''
}

/** Hands out the order whose code the buyer shows; the server says whether it is one, and whose. */
export function useOrderVerification({ invalid = '二维码无效', scanned, changed }: VerificationTips = {}) {
  const { busy, run } = useBusy()
  const { isOnTop } = usePage()

  async function scan(): Promise<Verification> {
    let text: string | undefined
    try {
      text = await scanCode({ kinds: ['qr'], cameraOnly: true })
    } catch (error) {
      console.warn('Scanning failed', error)
      toast('扫码失败')
      return 'noCamera'
    }
    if (text === undefined || !isOnTop()) return 'left'
    scanned?.()
    const code = readOrderCode(text)
    if (!code) {
      toast(invalid)
      return 'invalid'
    }
    const name = await nameOf(code)
    if (!isOnTop()) return 'left'
    const question = `${name && `${name}，`}请确认制品一键发放无误，买家确认收货后，可从新排号`
    if (!(await confirmDialog(question, { title: '确定要核销该订单吗' }))) {
      toast('已取消')
      return 'declined'
    }
    try {
      await withOverlay('核销中', () => verifyBoothOrder(code))
      toastSuccess(`${name}核销成功`)
      void changed?.(code.id, { status: stallOrderState.verified })
      return 'verified'
    } catch (reason) {
      // Without an answer it may have been done: the repeat is refused with the time of the first.
      toastTimeout(reason, '核销失败，请重试')
      void changed?.(code.id, {})
      return 'refused'
    }
  }

  return { busy, verify: () => run(scan) }
}
