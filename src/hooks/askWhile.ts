import { watch } from 'vue'
import { askDialog, type DialogOptions } from '@/platform/messages'

/** A question that goes with what it asks about: unanswered, once `makesSense` is false, and not asked where it is already. */
export async function askWhile(makesSense: () => boolean, options: DialogOptions): ReturnType<typeof askDialog> {
  if (!makesSense()) return { confirm: false, value: '', dismissed: true }
  const question = new AbortController()
  const stopWatching = watch(makesSense, (still) => still || question.abort())
  return askDialog({ ...options, signal: question.signal }).finally(stopWatching)
}
