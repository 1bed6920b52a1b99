import { beforeEach, expect, test, vi } from 'vitest'
import { askDialog } from '@/platform/messages'
import { goBack, onBackPress, usePage } from '@/platform/page'
import { useBackConfirm, type BackConfirmOptions } from './useBackConfirm'

vi.mock('@/platform/messages')
vi.mock('@/platform/page')

const answer = (confirm: boolean, dismissed?: boolean) =>
  vi.mocked(askDialog).mockResolvedValueOnce({ confirm, value: '', dismissed })

/** The page as the guard sees it: a press is held or leaves, and going back by code asks the guard too. */
function openPage(options?: BackConfirmOptions) {
  const page = { left: false, covered: false, press: async () => {} }
  vi.mocked(usePage).mockReturnValue({ isOnTop: () => !page.covered } as ReturnType<typeof usePage>)
  vi.mocked(onBackPress).mockImplementation((guard) => {
    page.press = async () => {
      page.left ||= !guard('user')
      await new Promise((resolve) => setTimeout(resolve))
    }
    vi.mocked(goBack).mockImplementation(async () => (page.left ||= !guard('code')))
  })
  useBackConfirm(options)
  return page
}

beforeEach(() => vi.resetAllMocks())

test('leaves only after the chosen step succeeded', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const onConfirm = vi.fn().mockRejectedValueOnce('网络中断')
  const page = openPage({ onConfirm })

  answer(true)
  await page.press()
  expect(page.left).toBe(false)

  answer(true)
  await page.press()
  expect(onConfirm).toHaveBeenCalledTimes(2)
  expect(page.left).toBe(true)
})

test('whoever waits for a slow step may go back without it', async () => {
  const page = openPage({ onConfirm: () => new Promise(() => {}) })
  answer(true)
  await page.press()
  expect(page.left).toBe(false)
  answer(false)
  await page.press()
  expect(page.left).toBe(true)
})

test('closes no other page that was opened meanwhile', async () => {
  const page = openPage({ onConfirm: async () => (page.covered = true) })
  answer(true)
  await page.press()
  expect(goBack).not.toHaveBeenCalled()
})

test('closing the question without an answer stays and runs no step', async () => {
  const onCancel = vi.fn()
  const page = openPage({ onCancel })
  answer(false, true)
  await page.press()
  expect(page.left).toBe(false)
  expect(onCancel).not.toHaveBeenCalled()

  answer(false)
  await page.press()
  expect(page.left).toBe(true)
})

test('asks nothing while there is nothing to lose, and once while the question is open', async () => {
  let typed = false
  const page = openPage({ enable: () => typed })
  typed = true
  vi.mocked(askDialog).mockReturnValue(new Promise(() => {}))
  await page.press()
  await page.press()
  expect(askDialog).toHaveBeenCalledOnce()
  typed = false
  await page.press()
  expect(page.left).toBe(true)
})
