import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { askDialog, dismissQuestion, noteTouch, openDialog, toast, toastInTurn, toastText, type DialogOptions } from '.'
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
  noteTouch()
  toastInTurn('数据异常')
  expect(toastText.value).toBe('数据异常')
  await vi.runAllTimersAsync()
  expect(toastText.value).toBe('')
})
