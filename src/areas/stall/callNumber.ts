import { platformName } from '@/platform/device'
import { toast } from '@/platform/messages'
import { addSpeechListener, speakText, type SpeechEvent } from '@/utils/speechAnnouncer'

/** A call that broke off after it had begun: nobody has heard the number, and the seller must know. */
function tellFailure({ type, errMsg }: SpeechEvent) {
  if (type === 'error' && errMsg) toast(errMsg)
}

/** Calls a number out over the stall. Answers whether the phone speaks; if not, the seller has been told why. */
export async function callNumber(text: string): Promise<boolean> {
  addSpeechListener(tellFailure)
  const { ok, errMsg } = await speakText(text, {
    mode: 'native',
    language: 'zh-CN',
    // Each is a normal pace: the two kinds of phones count differently.
    rate: platformName() === 'ios' ? 0.5 : 0.88,
    pitch: 1.1,
  })
  if (!ok) toast(errMsg)
  return ok
}
