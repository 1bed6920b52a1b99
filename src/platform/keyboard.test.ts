// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { fitAboveKeyboard, isKeyboardOpen } from './keyboard'

test('only what takes its room beneath a field is a keyboard', () => {
  vi.useFakeTimers()
  const viewport = Object.assign(new EventTarget(), { height: 800, scale: 1 })
  vi.stubGlobal('visualViewport', viewport)
  const field = document.body.appendChild(document.createElement('input'))
  fitAboveKeyboard()
  const openAt = (height: number) => {
    viewport.height = height
    viewport.dispatchEvent(new Event('resize'))
    return isKeyboardOpen.value
  }

  expect(openAt(400), 'split screen').toBe(false)
  field.focus()
  expect(openAt(200)).toBe(true)
  field.blur()
  expect(openAt(220), 'still on its way down').toBe(true)
  expect(openAt(400)).toBe(false)

  expect(openAt(800), 'the whole screen again').toBe(false)
  field.focus()
  expect(openAt(480)).toBe(true)
  expect(openAt(800), 'put away by its own key').toBe(false)

  openAt(400)
  field.blur()
  vi.advanceTimersByTime(1000)
  expect(isKeyboardOpen.value, 'split while a field was in use').toBe(false)
  field.focus()
  expect(openAt(200)).toBe(true)
  field.blur()
  vi.advanceTimersByTime(1000)
  expect(openAt(400)).toBe(false)
  vi.useRealTimers()
})
