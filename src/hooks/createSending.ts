import { onScopeDispose, ref } from 'vue'
import { isOutage, mayBeDone } from '@/api/reasonText'
import { toastInTurn, type DialogOptions } from '@/platform/messages'
import { askWhile } from './askWhile'

export type Sending = ReturnType<typeof createSending>

const stillSending: DialogOptions = {
  text: '正在提交，离开后仍会生效',
  cancelText: '继续等待',
  confirmText: '离开',
}
const mayHold = '刚才的提交没有收到回复，可能已经生效，仍要离开吗？'

/** The changes that a page sends. Its user can drop a call until it has left the phone, and not afterwards. */
export function createSending() {
  const underWay = ref(0)
  let isDropped = false
  /** A call has got no answer, and none has succeeded since. */
  const isUnsure = ref(false)
  let isClosed = false
  onScopeDispose(() => (isClosed = true), true)

  /** Around the very call that changes something: what is read for it takes its time, too. */
  async function send<Answer>(call: () => Promise<Answer>): Promise<Answer> {
    if (isDropped) throw new Error('Dropped by its user')
    underWay.value++
    try {
      const answer = await call()
      isUnsure.value = false
      return answer
    } catch (reason) {
      isUnsure.value ||= mayBeDone(reason)
      // Whoever has left was told that it holds.
      if (isClosed && isOutage(reason)) toastInTurn('刚才的提交可能没有成功，请检查')
      throw reason
    } finally {
      underWay.value--
    }
  }

  /** Asks whoever leaves: whether to drop it, by `question`, or whether to wait for what `hasLeft`. */
  async function ask(makesSense: () => boolean, question: DialogOptions) {
    for (;;) {
      const hasLeft = underWay.value > 0
      const isStillSo = () => makesSense() && underWay.value > 0 === hasLeft
      const other = isUnsure.value ? { ...question, text: mayHold } : question
      const answer = await askWhile(isStillSo, hasLeft ? { title: question.title, ...stillSending } : other)
      if (!answer.dismissed || isStillSo() || !makesSense()) return { ...answer, hasLeft }
    }
  }

  return {
    send,
    ask,
    /** For a page that closes. */
    drop: () => void (isDropped = true),
    isDropped: () => isDropped,
    /** What got no answer may hold: typed back, it is a change, too. */
    isUnsure: () => isUnsure.value,
  }
}
