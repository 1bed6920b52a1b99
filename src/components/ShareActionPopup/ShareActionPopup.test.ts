// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { mountOnPage } from '@/platform/page/mountOnPage'
import ShareActionPopup from './ShareActionPopup.vue'

function openSheet() {
  const events: string[] = []
  const note = (name: string) => (payload?: { key?: string; type?: string } | boolean) =>
    void events.push([name, typeof payload === 'object' ? (payload.key ?? payload.type) : payload].join(' ').trim())
  const page = mountOnPage(() =>
    h(ShareActionPopup, {
      modelValue: true,
      showCancel: true,
      actionOptions: [{ key: 'report', label: '举报', disabled: true }],
      'onUpdate:modelValue': note('open'),
      onShare: note('share'),
      onAction: note('action'),
      onSelect: note('select'),
      onCopy: note('copy'),
      onClose: note('close'),
    }),
  )
  const tap = (text: string) => [...page.querySelectorAll('button')].find((one) => one.textContent === text)!.click()
  return { events, page, tap }
}

test.each([
  ['复制链接', ['copy copy', 'share copy', 'select share', 'open false']],
  ['微信', ['share wechat', 'select share', 'open false']],
  ['举报', []],
  ['取消', ['open false']],
])('a tap on "%s"', async (text, expected) => {
  const { events, tap } = openSheet()
  tap(text)
  expect(events).toEqual(expected)
})

test('a tap beside the sheet dismisses it, unless it is the second half of the one that opened it', () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  const { events, page } = openSheet()
  const mask = page.querySelector<HTMLElement>('.app-popup-mask')!
  clock.mockReturnValue(1200)
  mask.click()
  expect(events).toEqual([])
  clock.mockReturnValue(1400)
  mask.click()
  expect(events).toEqual(['open false', 'close'])
  clock.mockRestore()
})
