// @vitest-environment happy-dom
import { expect, test } from 'vitest'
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

test('only a tap beside the sheet counts as dismissing it', () => {
  const { events, page } = openSheet()
  page.querySelector<HTMLElement>('.app-popup-mask')!.click()
  expect(events).toEqual(['open false', 'close'])
})
