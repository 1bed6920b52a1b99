/*
 * Checks that a form is compared by content with a copy made earlier.
 */
import { expect, test } from 'vitest'
import { changedFields, copyOf } from './changedFields'

test('only what was changed counts, also inside of lists and when it was emptied', () => {
  const form = { title: '星海', tags: ['谷子'], endTime: '2026-12-25' as string | null, notice: undefined, fee: null }
  const before = copyOf(form)
  expect(changedFields(form, before)).toEqual({})
  // Changes the list in place, which a shallow copy would share and miss.
  form.tags.push('拼团')
  form.endTime = null
  expect(changedFields(form, before)).toEqual({ tags: ['谷子', '拼团'], endTime: null })
})
