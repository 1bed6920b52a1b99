// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { emitAppEvent } from '@/platform/events'
import { openPage, switchTab } from '@/platform/page'
import { mountOnPage } from '@/platform/page/mountOnPage'
import { getUnreadTotal } from '@/utils/unread'
import TabBar from './TabBar.vue'

vi.mock('@/platform/page', async (original) => ({
  ...(await original<object>()),
  openPage: vi.fn(async () => undefined),
  preloadPage: vi.fn(),
  switchTab: vi.fn(async () => undefined),
}))
vi.mock('@/utils/unread', async (original) => ({ ...(await original<object>()), getUnreadTotal: vi.fn(() => 0) }))

function openTabPage(currentIndex?: number) {
  const onRefresh = vi.fn()
  const page = mountOnPage(() => h(TabBar, { currentIndex, onRefresh }))
  const tap = async (text: string) => {
    const button = [...page.querySelectorAll('button')].find(
      (one) => one.textContent?.includes(text) || one.getAttribute('aria-label') === text,
    )
    button!.click()
    await nextTick()
    await nextTick()
  }
  return { page, tap, onRefresh }
}

beforeEach(() => void vi.clearAllMocks())

test('the badge follows the unread messages and stops counting at 99', async () => {
  vi.mocked(getUnreadTotal).mockReturnValue(99)
  const { page } = openTabPage()
  await nextTick()
  expect(page.querySelector('.badge')?.textContent).toBe('99')
  vi.mocked(getUnreadTotal).mockReturnValue(100)
  emitAppEvent('tab-bar-unread-refresh')
  await nextTick()
  expect(page.querySelector('.badge')?.textContent).toBe('99+')
  vi.mocked(getUnreadTotal).mockReturnValue(0)
  emitAppEvent('message-notification-count-change', { likeCollect: 0, follow: 0, commentAt: 0 })
  await nextTick()
  expect(page.querySelector('.badge')).toBeNull()
})

test('the own slot refreshes, another one switches', async () => {
  const { tap, onRefresh } = openTabPage()
  await tap('主页')
  expect(onRefresh).toHaveBeenCalledExactlyOnceWith(0)
  expect(switchTab).not.toHaveBeenCalled()
  await tap('我的')
  expect(switchTab).toHaveBeenCalledExactlyOnceWith('/pages/profile/index')
  expect(onRefresh).toHaveBeenCalledTimes(1)
})

test('the chooser leads to the composer and closes', async () => {
  const { page, tap } = openTabPage(3)
  await tap('发布')
  await tap('图文')
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/release/release', { type: 'image', Entrance: 'RE_MEN' })
  await vi.waitFor(() => expect(page.querySelector<HTMLElement>('[role=dialog]')!.style.display).toBe('none'))
})
