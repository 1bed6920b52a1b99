import { platformName } from '@/platform/device'
import { canSpeak, speak, speechVoices, startSpeech, stopSpeaking } from '@/platform/speech'
import { normalizeSpeechOptions, type SpeechMode, type SpeechOptions } from './speechOptions'

/** Speaks short texts aloud, one after the other, for the whole app. */

const speechState = {
  supported: false,
  /** It has been tried whether this phone can speak. */
  initialized: false,
  mode: '',
  speaking: false,
  currentText: '',
  currentUtteranceId: '',
  lastSource: '',
  lastError: '',
  lastErrorCode: 0,
  lastMode: '',
}

interface SpeechResult {
  ok: boolean
  errCode: number
  errMsg: string
  mode: SpeechMode | ''
  utteranceId: string
  source: 'native' | ''
}

interface SpeechFailure {
  errCode: number
  errMsg: string
}

export interface SpeechEvent extends Partial<SpeechFailure> {
  type: 'start' | 'complete' | 'error'
  time: number
  state: ReturnType<typeof getSpeechState>
  mode: 'native'
  utteranceId: string
  /** Of a start. */
  text?: string
}

type Listener = (event: SpeechEvent) => void
const speechListeners = new Set<Listener>()

export const addSpeechListener = (listener: Listener) => void speechListeners.add(listener)
export const removeSpeechListener = (listener: Listener) => void speechListeners.delete(listener)

function emitSpeechEvent(type: SpeechEvent['type'], utteranceId: string, more?: Partial<SpeechEvent>) {
  for (const listener of [...speechListeners]) {
    try {
      listener({ type, time: Date.now(), state: getSpeechState(), mode: 'native', utteranceId, ...more })
    } catch (error) {
      console.warn('A listener to speech failed', error)
    }
  }
}

const forgetCurrent = () => Object.assign(speechState, { speaking: false, currentText: '', currentUtteranceId: '' })

function noteFailure(errMsg: string): SpeechFailure {
  Object.assign(speechState, { lastErrorCode: -1, lastError: errMsg })
  return { errCode: -1, errMsg }
}

function ensureSpeechSupport() {
  speechState.supported = canSpeak()
  speechState.initialized = true
  if (!speechState.supported) noteFailure('当前环境仅支持 App 端真机或自定义基座')
  return speechState.supported
}

export function getSpeechState() {
  if (!speechState.initialized) ensureSpeechSupport()
  const platform = platformName()
  return { ...speechState, platform: platform === 'web' ? '' : platform }
}

/** What a new text breaks off still reports its end, late, and often as an error: only the current utterance counts. */
const isCurrent = (id: string) => id === speechState.currentUtteranceId

const start = () =>
  startSpeech({
    start(id) {
      Object.assign(speechState, { speaking: true, currentUtteranceId: id })
      emitSpeechEvent('start', id, { text: speechState.currentText })
    },
    done(id) {
      if (!isCurrent(id)) return
      forgetCurrent()
      emitSpeechEvent('complete', id)
    },
    error(id, reason) {
      if (!isCurrent(id)) return
      console.warn('Not spoken', reason)
      const failure = noteFailure(platformName() === 'android' ? 'Android 原生播报失败' : '原生播报失败')
      forgetCurrent()
      emitSpeechEvent('error', id, failure)
    },
  })

/** Breaks off what is being spoken; listeners hear nothing of it. */
export function stopSpeech() {
  void stopSpeaking().catch((error) => console.warn('Speech not stopped', error))
  forgetCurrent()
}

const refusal = (failure: SpeechFailure, mode: SpeechResult['mode'] = ''): SpeechResult => ({
  ok: false,
  ...failure,
  mode,
  utteranceId: '',
  source: '',
})

/** Answers once the phone has taken the text, or says why it has not; it never rejects. */
export async function speakText(given: unknown, options?: SpeechOptions): Promise<SpeechResult> {
  const text = String(given ?? '').trim()
  if (!text) return refusal({ errCode: -1, errMsg: 'text 不能为空' })
  if (!ensureSpeechSupport()) return refusal({ errCode: speechState.lastErrorCode, errMsg: speechState.lastError })

  const { mode, queueMode, ...sound } = normalizeSpeechOptions(options ?? {})
  const append = queueMode === 'append'
  if (!append) stopSpeech()
  if (mode === 'provider') return refusal(noteFailure('未配置 provider'), mode)

  const utteranceId = `utt_${Date.now()}_${Math.floor(Math.random() * 1_000_000)}`
  try {
    await start()
    Object.assign(speechState, { mode: 'native', lastMode: 'native', lastSource: 'native' })
    Object.assign(speechState, { currentText: text, currentUtteranceId: utteranceId, lastError: '', lastErrorCode: 0 })
    await speak({ ...sound, id: utteranceId, text, append })
    return { ok: true, errCode: 0, errMsg: '', mode: 'native', utteranceId, source: 'native' }
  } catch (error) {
    if (isCurrent(utteranceId)) forgetCurrent()
    const unnamed = mode === 'native' ? '原生播报失败' : '自动模式播报失败'
    return refusal(noteFailure((error as Error | undefined)?.message || unnamed), mode)
  }
}

/** Starts the phone's engine, too: the first text after it is spoken without delay. Rejects when that fails. */
export async function listSpeechVoices(mode: SpeechMode = 'native') {
  if (mode === 'provider' || !ensureSpeechSupport()) return []
  await start()
  const voices = await speechVoices()
  return voices.map((voice) => ({ ...voice, provider: 'native', engine: platformName() }))
}
