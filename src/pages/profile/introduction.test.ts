/*
 * Pins down how an introduction is cleaned, while it is typed and when it is finished.
 */
import { expect, it } from 'vitest'
import { finishIntroduction, tidyIntroduction } from './introduction'

it('lets nobody type empty lines or more than a hundred characters', () => {
  expect(tidyIntroduction('\r\n \n画画 \t\r\n\r\n\n吃谷\n')).toBe('画画 \t\n吃谷\n')
  expect(tidyIntroduction('谷'.repeat(120))).toHaveLength(100)
  // The emoji takes two UTF-16 units: 99 + 2 exceeds 100, so it goes whole.
  expect(tidyIntroduction(`${'谷'.repeat(99)}😀`)).toBe('谷'.repeat(99))
})

it('keeps at most four trimmed lines', () => {
  expect(finishIntroduction('\n  一 \n\n 二\n三\n四\n五')).toBe('一\n二\n三\n四')
  expect(finishIntroduction(' \n ')).toBe('')
})
