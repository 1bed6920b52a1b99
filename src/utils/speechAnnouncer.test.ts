import { beforeEach, expect, test, vi } from 'vitest'
import { platformName } from '@/platform/device'
import * as phone from '@/platform/speech'
import { addSpeechListener, getSpeechState, listSpeechVoices, speakText, type SpeechEvent } from './speechAnnouncer'

vi.mock('@/platform/device', () => ({ platformName: vi.fn(() => 'android') }))
vi.mock('@/platform/speech', () => ({
  canSpeak: vi.fn(() => true),
  startSpeech: vi.fn(async () => {}),
  speak: vi.fn(async () => {}),
  stopSpeaking: vi.fn(async () => {}),
  speechVoices: vi.fn(async () => []),
}))

const events: SpeechEvent[] = []
addSpeechListener(() => {
  throw new Error('broken')
})
addSpeechListener((event) => events.push(event))

const engine = () => vi.mocked(phone.startSpeech).mock.lastCall![0]
const handedOver = () => vi.mocked(phone.speak).mock.lastCall![0]

beforeEach(() => {
  events.length = 0
  vi.clearAllMocks()
  vi.spyOn(console, 'warn').mockReturnValue()
})

test('the late end of a text that was broken off does not end the next one', async () => {
  const first = await speakText('7号请上前')
  engine().start(first.utteranceId)
  const second = await speakText('8号请上前')
  engine().start(second.utteranceId)
  engine().error(first.utteranceId, 'interrupted')
  engine().done(first.utteranceId)
  expect(getSpeechState()).toMatchObject({ speaking: true, currentText: '8号请上前', lastError: '' })

  engine().done(second.utteranceId)
  expect(getSpeechState()).toMatchObject({ speaking: false, currentText: '', currentUtteranceId: '' })
  expect(events.map(({ type, utteranceId }) => [type, utteranceId])).toEqual([
    ['start', first.utteranceId],
    ['start', second.utteranceId],
    ['complete', second.utteranceId],
  ])
})

test.each([
  [
    'android',
    { rate: 8, pitch: 3, volume: -1, language: 'en_US' },
    { rate: 4, pitch: 2, volume: 0, language: 'en-US' },
  ],
  ['ios', { rate: 8, language: ' ' }, { rate: 1, pitch: 1, volume: 1, language: 'zh-CN' }],
  ['ios', { rate: 0.5, queueMode: 'append' }, { rate: 0.5, append: true }],
] as const)('on %s %o is spoken as %o', async (platform, options, spoken) => {
  vi.mocked(platformName).mockReturnValue(platform)
  await speakText(' 5号 ', options)
  expect(handedOver()).toMatchObject({ text: '5号', ...spoken })
})

test('every failure is an answer that says why', async () => {
  expect(await speakText('  ')).toMatchObject({ ok: false, errMsg: 'text 不能为空', mode: '' })
  expect(phone.stopSpeaking).not.toHaveBeenCalled()

  expect(await speakText('5号', { mode: 'provider' })).toMatchObject({ errMsg: '未配置 provider', mode: 'provider' })
  expect(phone.stopSpeaking).toHaveBeenCalledOnce()

  vi.mocked(phone.speak).mockRejectedValueOnce(new Error('Android 原生播报提交失败，返回码 -1'))
  expect(await speakText('5号')).toMatchObject({ errMsg: 'Android 原生播报提交失败，返回码 -1', mode: 'auto' })
  expect(getSpeechState()).toMatchObject({ currentUtteranceId: '', lastErrorCode: -1 })

  vi.mocked(phone.canSpeak).mockReturnValue(false)
  const errMsg = '当前环境仅支持 App 端真机或自定义基座'
  expect(await speakText('5号')).toMatchObject({ ok: false, errCode: -1, errMsg, mode: '' })
  expect(await listSpeechVoices()).toEqual([])
})
