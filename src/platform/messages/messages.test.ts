import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import {
  askDialog,
  dismissQuestion,
  noteTouch,
  openDialog,
  toast,
  toastInTurn,
  toastSuccess,
  toastText,
  toastTicked,
  type DialogOptions,
} from '.'
import { emitAppEvent } from '../events'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const answers: string[] = []
const ask = (text: string, options?: DialogOptions) =>
  void askDialog({ text, ...options }).then(({ confirm, dismissed }) =>
    answers.push(`${text} ${dismissed ? 'dismissed' : confirm}`),
  )
const tapConfirm = () => openDialog.value?.answer({ confirm: true, value: '' })

it('asks one question after the other and loses none, except by a sign-out', async () => {
  for (const text of ['expired', 'notifications', 'bind']) ask(text)
  ask('restart', { mustAnswer: true })

  // A double tap answers one question, and a double back press leaves no page.
  tapConfirm()
  tapConfirm()
  expect(dismissQuestion()).toBe(true)
  await vi.runAllTimersAsync()
  expect(answers).toEqual(['expired true'])

  expect(openDialog.value?.text).toBe('notifications')
  dismissQuestion()
  await vi.runAllTimersAsync()
  expect(openDialog.value?.text).toBe('bind')
  emitAppEvent('logout')
  await vi.runAllTimersAsync()
  expect(answers.slice(1)).toEqual(['notifications dismissed', 'bind dismissed'])

  expect(dismissQuestion()).toBe(true)
  expect(openDialog.value?.text).toBe('restart')
  tapConfirm()
  await vi.runAllTimersAsync()
  expect(answers.slice(3)).toEqual(['restart true'])
  expect(dismissQuestion()).toBe(false)
})

it('lets a failure wait until the sentence on screen has been read, unless it answers a touch', async () => {
  toast('核销成功')
  for (const failure of ['网络中断', '服务器内部错误', '核销成功']) toastInTurn(failure)
  expect(toastText.value).toBe('核销成功')
  await vi.advanceTimersByTimeAsync(2000)
  expect(toastText.value).toBe('服务器内部错误')
  await vi.advanceTimersByTimeAsync(1000)
  noteTouch()
  toastInTurn('数据异常')
  expect(toastText.value).toBe('数据异常')
  await vi.runAllTimersAsync()
  expect(toastText.value).toBe('')
})

it.each([
  ['at once', 0],
  ['soon', 1000],
  ['when the failure has been read', 2500],
])('tells a failure that waits at the next touch, and what that touch has done after it: %s', async (_, later) => {
  const said: string[] = []
  const stop = watch(toastText, (text) => void (text && said.push(text)), { flush: 'sync' })
  toast('已保存草稿')
  toastInTurn('网络中断')
  noteTouch()
  expect(toastText.value).toBe('网络中断')
  // The second half of a double tap has read nothing.
  noteTouch()
  await vi.advanceTimersByTimeAsync(later)
  toastSuccess('发布成功')
  await vi.runAllTimersAsync()
  expect(said).toEqual(['已保存草稿', '网络中断', '发布成功'])
  expect(toastTicked.value).toBe(true)
  stop()
})

it('keeps the order without a touch as well, for who sends with a key', async () => {
  toast('已保存草稿')
  toastInTurn('网络中断')
  toast('发布成功')
  toastInTurn('服务器内部错误')
  expect(toastText.value).toBe('网络中断')
  await vi.advanceTimersByTimeAsync(1000)
  noteTouch()
  expect(toastText.value).toBe('发布成功')
  await vi.advanceTimersByTimeAsync(2000)
  expect(toastText.value).toBe('服务器内部错误')
  await vi.runAllTimersAsync()
  expect(toastText.value).toBe('')
})
