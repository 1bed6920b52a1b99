import { onScopeDispose, ref } from 'vue'
import type { BoothQueue } from '@/api/boothQueue'
import { callNumber } from '@/areas/stall/callNumber'
import { queueState } from '@/utils/codes'
import { addSpeechListener, listSpeechVoices, removeSpeechListener, type SpeechEvent } from '@/utils/speechAnnouncer'

/** Who has paid comes for the goods, everybody else to order. */
const calledText = ({ serialNo, status }: BoothQueue) =>
  status === queueState.paid ? `请${serialNo}号到摊位核销` : `${serialNo}号请上前`

/** Calls numbers out, and knows whether one is being spoken. */
export function useCalls() {
  const speaking = ref(false)
  const follow = ({ type }: SpeechEvent) => {
    if (type !== 'start') speaking.value = false
  }
  addSpeechListener(follow)
  onScopeDispose(() => removeSpeechListener(follow))

  // Wakes the phone's engine, so that the first call is heard at once.
  listSpeechVoices().then(
    (voices) => console.log('Voices', voices),
    (error) => console.warn('No voices', error),
  )

  const call = async (ticket: BoothQueue) => void (speaking.value = await callNumber(calledText(ticket)))
  return { speaking, call }
}
