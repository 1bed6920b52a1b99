import { watch } from 'vue'
import { askDialog, type DialogOptions } from '@/platform/messages'

/** A question that goes with what it asks about: unanswered, once `makesSense` is false. */
export function askWhile(makesSense: () => boolean, options: DialogOptions) {
  const question = new AbortController()
  const stopWatching = watch(makesSense, (still) => still || question.abort())
  return askDialog({ ...options, signal: question.signal }).finally(stopWatching)
}
