import { platformName } from '@/platform/device'

export type SpeechMode = 'native' | 'provider' | 'auto'

export interface SpeechOptions {
  /** "provider" is for a speech service, of which there is none. */
  mode?: SpeechMode
  /** "append" waits for what is being spoken; "flush" breaks it off. */
  queueMode?: 'flush' | 'append'
  language?: string
  voice?: string
  /** An iPhone speaks normally at 0.5 and at most at 1; everything else normally at 1. */
  rate?: number
  pitch?: number
  /** Android speaks as loud as the phone is set. */
  volume?: number
}

export const normalizeSpeechMode = (value: unknown): SpeechMode =>
  value === 'native' || value === 'provider' ? value : 'auto'

export const normalizeSpeechQueueMode = (value: unknown) => (value === 'append' ? 'append' : 'flush')

export const normalizeSpeechLanguage = (value: unknown) =>
  String(value ?? '')
    .replace('_', '-')
    .trim() || 'zh-CN'

export function clampSpeechNumber(value: unknown, lowest: number, highest: number, usual = 1) {
  const number = Number(value ?? NaN)
  return Number.isNaN(number) ? usual : Math.min(Math.max(number, lowest), highest)
}

export const normalizeSpeechOptions = (options: SpeechOptions) => ({
  mode: normalizeSpeechMode(options.mode),
  queueMode: normalizeSpeechQueueMode(options.queueMode),
  language: normalizeSpeechLanguage(options.language),
  voice: String(options.voice ?? ''),
  rate: clampSpeechNumber(options.rate, 0.1, platformName() === 'ios' ? 1 : 4),
  pitch: clampSpeechNumber(options.pitch, 0.5, 2),
  volume: clampSpeechNumber(options.volume, 0, 1),
})
