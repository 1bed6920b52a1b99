// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { cleanField } from './cleanField'
import { phoneDigits, phoneLength } from './phoneNumber'

/** "|" is the cursor; what stands between two is chosen. */
function add(former: string, added: string) {
  // With two bars the middle part is dropped, as typing replaces a selection: "138|0013|8000"
  // leaves "138" before and "8000" after.
  const [before = '', ...rest] = former.split('|')
  const after = rest.pop() ?? ''
  const field = document.createElement('input')
  field.value = before + added + after
  // A browser leaves the cursor behind what was just added; setting `value` by script doesn't
  // ensure that.
  field.setSelectionRange(before.length + added.length, before.length + added.length)
  let text = ''
  field.addEventListener(
    'input',
    (event) => (text = cleanField(event, former.replace(/\|/g, ''), phoneDigits, phoneLength)),
  )
  field.dispatchEvent(new Event('input'))
  expect(text).toBe(field.value)
  return `${text.slice(0, field.selectionEnd!)}|${text.slice(field.selectionEnd!)}`
}

// In the last row 13 digits arrive for 11 places. The 4 behind the cursor stay, which leaves 7 in
// front: "138" and four of the six nines. The cursor moves back from 9 to 7.
test.each([
  ['13800138000|', '9', '13800138000|'],
  ['138|00138000', '9', '138|00138000'],
  ['138|00138000', '0', '138|00138000'],
  ['|13800138000', '1', '|13800138000'],
  ['138|0013800', '97', '1389|0013800'],
  ['|', '+86 138 0013 8000', '13800138000|'],
  ['|', '13800138000 / 13900139000', '13800138000|'],
  ['|13700137000|', '13800138000 / 13900139000', '13800138000|'],
  ['138|0013|8000', '999999', '1389999|8000'],
])('to %j with room for eleven digits comes %j', (former, added, left) => expect(add(former, added)).toBe(left))

test('what a keyboard underlines is left alone until it settles, and counts then', () => {
  const field = document.createElement('input')
  let text = ''
  field.addEventListener('input', (event) => (text = cleanField(event, text, phoneDigits, phoneLength)))
  field.value = '138 0013 8000'
  // While composing, the handler answers the former text and leaves the field untouched.
  field.dispatchEvent(new InputEvent('input', { isComposing: true }))
  expect([text, field.value]).toEqual(['', '138 0013 8000'])
  // The end of composing makes `cleanField` send a plain `input` event of its own, and that one
  // cleans the field.
  field.dispatchEvent(new Event('compositionend'))
  expect([text, field.value]).toEqual(['13800138000', '13800138000'])
})
