import { onScopeDispose, ref } from 'vue'
import { mayBeDone } from '@/api/reasonText'
import { toastInTurn, type DialogOptions } from '@/platform/messages'
import { askWhile } from './askWhile'

export type Sending = ReturnType<typeof createSending>

const stillSending: DialogOptions = {
  text: '正在提交，离开后仍会生效',
  cancelText: '继续等待',
  confirmText: '离开',
}
const mayHold = '刚才的提交没有收到回复，可能已经生效。'

/** The changes that a page sends. Who leaves can drop what they have only typed: what they have sent goes on. */
export function createSending() {
  const underWay = ref(0)
  /** A call has got no answer, and none has succeeded since. */
  const isUnsure = ref(false)
  let isClosed = false
  onScopeDispose(() => (isClosed = true), true)
  /** Who left was told that it holds. Where the login ends, the page closes by itself. */
  let isTrusted = false

  /** From the tap on: what is read for it takes its time, too. */
  async function run<Result>(work: () => Promise<Result>): Promise<Result> {
    underWay.value++
    try {
      return await work()
    } catch (reason) {
      if (isClosed && isTrusted) toastInTurn('刚才的提交可能没有成功，请检查')
      throw reason
    } finally {
      underWay.value--
    }
  }

  /** Around the very call that changes something. */
  const send = <Answer>(call: () => Promise<Answer>) =>
    run(async () => {
      try {
        const answer = await call()
        isUnsure.value = false
        return answer
      } catch (reason) {
        isUnsure.value ||= mayBeDone(reason)
        throw reason
      }
    })

  /** Asks whoever leaves: `question`, or whether to wait for what is under way. That goes with its end, also a failure. */
  async function ask(makesSense: () => boolean, question: DialogOptions) {
    const isSending = underWay.value > 0
    const text = isUnsure.value ? mayHold + question.text : question.text
    const answer = await askWhile(
      () => makesSense() && underWay.value > 0 === isSending,
      isSending ? { title: question.title, ...stillSending } : { ...question, text },
    )
    isTrusted = isSending && answer.confirm
    return { ...answer, isSending }
  }

  return {
    run,
    send,
    ask,
    /** What got no answer may hold: typed back, it is a change, too. */
    isUnsure: () => isUnsure.value,
  }
}
