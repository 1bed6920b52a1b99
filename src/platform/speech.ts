import { nativePlugin } from './nativePlugin'

interface Utterance {
  id: string
  text: string
  /** A language tag: "zh-CN". */
  language: string
  /** Id or name of one of `speechVoices`; the engine's own choice when empty. */
  voice?: string
  rate: number
  pitch: number
  volume: number
  /** Waits for what is being spoken instead of breaking it off. */
  append: boolean
}

interface SpeechVoice {
  id: string
  name: string
  language: string
}

interface SpeechListener {
  start(id: string): void
  done(id: string): void
  error(id: string, message: string): void
}

/** Both codes are Android's own: 0 is a success, as everything on an iPhone. */
interface SpeechPlugin {
  start(): Promise<{ status: number }>
  speak(utterance: Utterance): Promise<{ code: number }>
  /** Quiet when nothing is being spoken, or no engine has been started. */
  stop(): Promise<void>
  voices(): Promise<{ voices: SpeechVoice[] }>
  addListener(
    event: keyof SpeechListener,
    listener: (event: { id: string; message?: string }) => void,
  ): Promise<unknown>
}

const native = /* @__PURE__ */ nativePlugin<SpeechPlugin>('PelluSpeech')
let listener: SpeechListener | undefined
let engine: Promise<void> | undefined

export const canSpeak = () => __PHONE__ || 'speechSynthesis' in globalThis

/**
 * Starts the phone's engine, once: what fails stays failed until the app starts anew. Whoever speaks for the app hears
 * how each utterance goes; there is one such place.
 */
export const startSpeech = (given: SpeechListener): Promise<void> => (engine ??= startEngine(given))

async function startEngine(given: SpeechListener) {
  listener = given
  if (!__PHONE__) return
  await native.call('addListener', 'start', ({ id }) => given.start(id))
  await native.call('addListener', 'done', ({ id }) => given.done(id))
  await native.call('addListener', 'error', ({ id, message = '' }) => given.error(id, message))
  const { status } = await native.call('start')
  if (status) throw new Error(`Android TextToSpeech 初始化失败，状态码 ${status}`)
}

/** Hands a text to the phone's engine; resolves when the engine has taken it. */
export async function speak(utterance: Utterance): Promise<void> {
  if (__PHONE__) {
    const { code } = await native.call('speak', utterance)
    if (code) throw new Error(`Android 原生播报提交失败，返回码 ${code}`)
    return
  }
  const { id, text, language, voice, append, ...sound } = utterance
  const spoken = Object.assign(new SpeechSynthesisUtterance(text), sound, { lang: language })
  spoken.voice =
    speechSynthesis.getVoices().find(({ voiceURI, name }) => voice && [voiceURI, name].includes(voice)) ?? null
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
