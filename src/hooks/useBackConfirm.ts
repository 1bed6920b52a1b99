import { toValue, type MaybeRefOrGetter } from 'vue'
import { goBack, guardUnload, onBackPress, usePage } from '@/platform/page'
import { createSending, type Sending } from './createSending'

type Text = string | (() => string | null | undefined)
type Step = () => unknown

export interface BackConfirmOptions {
  /** The guard acts only while this is true. */
  enable?: MaybeRefOrGetter<boolean>
  title?: Text
  content?: Text
  cancelText?: Text
  confirmText?: Text
  /** Awaited when the right button is tapped. */
  onConfirm?: Step
  /** Awaited when the left button is tapped. */
  onCancel?: Step
  /** Awaited after either, before leaving. */
  beforeBack?: Step
  /** Leaves the page even when one of the steps failed. */
  backWhenConfirmError?: boolean
  /** What is under way goes on when the page is left. */
  sending?: Sending
}

/** Asks before the calling page is left backwards, or closed with the browser. */
export function useBackConfirm(options: BackConfirmOptions = {}) {
  const {
    enable = true,
    title = '提示',
    content = '您有未保存的内容，是否保存为草稿？',
    cancelText = '直接退出',
    confirmText = '保存草稿',
    sending = createSending(),
  } = options
  const { isOnTop } = usePage()
  let leaving = false
  let asking = false

  onBackPress(() => {
    if (leaving || !toValue(enable)) return false
    void handleBack()
    return true
  })

  guardUnload(() => toValue(enable))

  /** Leaves the page past the guard, unless the user has gone on by now: another page must not close for it. */
  async function doBack() {
    if (leaving || !isOnTop()) return
    leaving = true
    await goBack().finally(() => (leaving = false))
  }

  /** What a back press does. */
  async function handleBack() {
    if (asking) return
    if (!toValue(enable)) return doBack()
    asking = true
    // Only so long: whoever waits for a slow save may press back again.
    const answer = await ask().finally(() => (asking = false))
    if (await finish(answer)) await doBack()
  }

  /** Until the page is saved, closed or covered. */
  const ask = () =>
    sending.ask(() => isOnTop() && toValue(enable), {
      title: textOf(title),
      text: textOf(content),
      cancelText: textOf(cancelText),
      confirmText: textOf(confirmText),
      closesBeside: true,
    })

  /** True when the page may be left. */
  async function finish({ confirm, dismissed, isSending }: Awaited<ReturnType<typeof ask>>) {
    // Closing the question is no answer: whoever presses back twice must not lose the text.
    if (dismissed) return false
    if (isSending) return confirm
    try {
      await (confirm ? options.onConfirm : options.onCancel)?.()
      await options.beforeBack?.()
      return true
    } catch (error) {
      console.warn('返回确认逻辑执行失败：', error)
      return options.backWhenConfirmError === true
    }
  }

  return { handleBack, doBack }
}

const textOf = (text: Text) => (typeof text === 'function' ? text() : text) ?? ''
