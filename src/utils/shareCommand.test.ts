import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { config } from '@/config'
import { buildShareCommand, copyShareCommand, parseShareCommand } from './shareCommand'

const { writeClipboard, toast } = vi.hoisted(() => ({ writeClipboard: vi.fn(), toast: vi.fn() }))
vi.mock('@/platform/clipboard', () => ({ writeClipboard }))
vi.mock('@/platform/messages', () => ({ toast }))

const hour = 60 * 60 * 1000
const page = { type: 'article', url: '/pages/article/article?id=12&name=漫展😀' }
const logged = vi.spyOn(console, 'error')

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1) })
  logged.mockReset().mockReturnValue(undefined)
  writeClipboard.mockReset()
  toast.mockReset()
})
afterEach(() => vi.useRealTimers())

/** A command as another build might write it. */
function commandOf(payload: unknown) {
  const utf8 = (text: string) => new TextEncoder().encode(text)
  const key = utf8(config.shareCommandKey)
  const bytes = utf8(typeof payload === 'string' ? payload : JSON.stringify(payload))
  const scrambled = bytes.map((byte, index) => byte ^ key[index % key.length]!)
  const base64 = btoa(String.fromCharCode(...scrambled))
  return `₴PL${base64.replace(/\+/g, '-').replace(/\//g, '_').replace(/=/g, '')}₴`
}

test('a command carries its page for a day, also amid other words', () => {
  const command = buildShareCommand(page)
  expect(command).toMatch(/^【Pellu】复制这段文字，打开PelluApp查看内容 [※✦♢⟡￥₴€Ψ♬]{4}₴PL[\w-]+₴[※✦♢⟡￥₴€Ψ♬]{4}$/)
  const made = Date.now()
  vi.setSystemTime(made + 23 * hour)
  expect(parseShareCommand(`快来看 ${command} 😀`)).toMatchObject({ ...page, time: made })
  vi.setSystemTime(made + 25 * hour)
  expect(parseShareCommand(command)).toBeUndefined()
})

test('two commands for one page differ', () => {
  const tokens = [buildShareCommand(page), buildShareCommand(page)].map((text) => parseShareCommand(text)?.token)
  expect(tokens[0]).toBeTruthy()
  expect(tokens[0]).not.toBe(tokens[1])
})

test.each([
  ['without an end it never ends', { v: 1, type: 'user', url: '/pages/a', t: 5 }, true, false],
  ['another version', { v: 2, type: 'user', url: '/pages/a' }, false, false],
  ['no kind', { v: 1, url: '/pages/a' }, false, false],
  ['a path that only looks like a page', { v: 1, type: 'user', url: '/pagesx' }, false, false],
  ['an address that is no text', { v: 1, type: 'user', url: 7 }, false, true],
  ['no record', null, false, true],
  ['no JSON', 'hello', false, true],
])('a payload: %s', (_, payload, opens, complains) => {
  expect(Boolean(parseShareCommand(commandOf(payload)))).toBe(opens)
  expect(logged).toHaveBeenCalledTimes(complains ? 1 : 0)
})

test('other texts hold no page', () => {
  for (const text of ['', '【Pellu】复制这段文字，打开PelluApp查看内容', '₴PL₴', undefined, 5])
    expect(parseShareCommand(text)).toBeUndefined()
  expect(logged).not.toHaveBeenCalled()
  expect(parseShareCommand('₴PLabcde₴')).toBeUndefined()
  expect(logged).toHaveBeenCalledOnce()
})

test('copying says whether the text is on the clipboard', async () => {
  const text = await copyShareCommand(page)
  expect(writeClipboard).toHaveBeenCalledExactlyOnceWith(text)
  expect(toast).toHaveBeenCalledExactlyOnceWith('分享口令已复制')

  writeClipboard.mockRejectedValue(new Error('refused'))
  await expect(copyShareCommand(page)).rejects.toThrow('refused')
  expect(toast).toHaveBeenLastCalledWith('复制失败')
})

test('what is no page is neither built nor copied', async () => {
  expect(() => buildShareCommand({ type: '', url: '/pages/a' })).toThrow('缺少 type 或 url')
  await expect(copyShareCommand({ type: 'user', url: 'pages/a' })).rejects.toThrow('url 必须是 App 内部页面路径')
  expect(writeClipboard).not.toHaveBeenCalled()
})
