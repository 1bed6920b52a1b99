import { nativePlugin } from './nativePlugin'

export interface Utterance {
  id: string
  text: string
  /** A language tag: "zh-CN". */
  language: string
  /** Id of one of `speechVoices`; the engine's own choice when empty. */
  voice?: string
  rate: number
  pitch: number
  volume: number
  /** Waits for what is being spoken instead of breaking it off. */
  append: boolean
}

export interface SpeechVoice {
  id: string
  name: string
  language: string
}

export interface SpeechListener {
  start(id: string): void
  done(id: string): void
  error(id: string, message: string): void
}

interface SpeechPlugin {
  speak(utterance: Utterance): Promise<void>
  stop(): Promise<void>
  voices(): Promise<{ voices: SpeechVoice[] }>
  addListener(
    event: keyof SpeechListener,
    listener: (event: { id: string; message?: string }) => void,
  ): Promise<unknown>
}

const native = /* @__PURE__ */ nativePlugin<SpeechPlugin>('PelluSpeech')
let listener: SpeechListener | undefined

/** Whoever speaks for the app hears here how each utterance goes; there is one such place. */
export async function listenToSpeech(given: SpeechListener): Promise<void> {
  listener = given
  if (!__PHONE__) return
  await native.call('addListener', 'start', ({ id }) => given.start(id))
  await native.call('addListener', 'done', ({ id }) => given.done(id))
  await native.call('addListener', 'error', ({ id, message = '' }) => given.error(id, message))
}

/** Hands a text to the phone's engine; resolves when the engine has taken it. */
export async function speak(utterance: Utterance): Promise<void> {
  if (__PHONE__) return native.call('speak', utterance)
  const { id, text, language, voice, append, ...sound } = utterance
  const spoken = Object.assign(new SpeechSynthesisUtterance(text), sound, { lang: language })
  spoken.voice = speechSynthesis.getVoices().find(({ voiceURI }) => voiceURI === voice) ?? null
  spoken.onstart = () => listener?.start(id)
  spoken.onend = () => listener?.done(id)
  spoken.onerror = ({ error }) => listener?.error(id, error)
  if (!append) speechSynthesis.cancel()
  speechSynthesis.speak(spoken)
}

export const stopSpeaking = async (): Promise<void> => (__PHONE__ ? native.call('stop') : speechSynthesis.cancel())

export const speechVoices = async (): Promise<SpeechVoice[]> =>
  __PHONE__
    ? (await native.call('voices')).voices
    : speechSynthesis.getVoices().map(({ voiceURI, name, lang }) => ({ id: voiceURI, name, language: lang }))
