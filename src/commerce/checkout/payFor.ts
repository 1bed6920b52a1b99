import { quietly } from '@/api/quietly'
import { toast } from '@/platform/messages'
import { wait } from '@/platform/wait'
import { isNothingDue, launchPayment, type PaymentData, type PayType } from '@/utils/payment'

/** What was paid for, as the server has it by now. */
export type Fate = 'paid' | 'due' | 'over'

interface PaymentCourse {
  payment: PaymentData | null
  provider: PayType
  /** The user is still on the page that asks for the money. */
  isHere: () => boolean
  /** Nobody pays for what was cancelled while the answer was on its way. */
  isWanted?: () => boolean
  /** Tells the server that it did not go through. Nobody waits for it. */
  report: (tradeNo: string) => Promise<unknown>
  /** Reads again what was paid for. */
  look: () => Promise<Fate>
  /** Said where nothing was due. */
  free?: string
  /** Said where the money comes back. */
  over?: string
}

const cancelled = '已取消支付'

/** Lets the user pay; answers what to say when they did not. */
const payOnline = (payment: PaymentData | null, by: PayType) =>
  new Promise<string | undefined>((resolve) =>
    launchPayment(payment, by, {
      success: () => resolve(undefined),
      fail({ errMsg }) {
        console.warn('Not paid', errMsg)
        resolve(/service not found$/.test(errMsg) ? '暂不支持该支付方式' : cancelled)
      },
    }),
  )

/** The provider's news may take that long to reach the server, in ms: until then an order asks for its money again. */
const pauses = [1000, 2000, 3000]

/**
 * Has the user pay, sees to it that what comes next knows of it, and says how it ended. Answers whether it was paid.
 * Whoever has left the page hears only of money that goes back.
 */
export async function payFor({
  payment,
  provider,
  isHere,
  isWanted = isHere,
  report,
  look,
  free = '支付成功',
  over = '订单已关闭，款项将原路退回',
}: PaymentCourse) {
  const say = (text: string) => void (isHere() && toast(text))
  const failure = isHere() && isWanted() ? await payOnline(payment, provider) : cancelled
  if (failure) {
    void quietly(() => report(payment?.orderNo ?? '')).catch((reason) => console.warn('Not reported', reason))
    say(failure)
    return false
  }
  let fate = await look()
  for (const pause of pauses) {
    if (fate !== 'due') break
    await wait(pause)
    fate = await look()
  }
  if (fate === 'over') toast(over)
  else if (fate === 'due') say('支付成功，订单稍后更新')
  else say(isNothingDue(payment ?? {}, provider) ? free : '支付成功')
  return true
}
