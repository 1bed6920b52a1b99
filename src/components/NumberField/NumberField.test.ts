// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref, type Component } from 'vue'
import type { NumberRule } from '@/utils/numberRule'
import NumberField from './NumberField.vue'

function show(rule: NumberRule) {
  const value = ref<string | number | null>('')
  const root = document.createElement('div')
  createApp(() =>
    h(NumberField as Component, {
      rule,
      modelValue: value.value,
      'onUpdate:modelValue': (now: string) => (value.value = now),
    }),
  ).mount(root)
  const field = root.querySelector('input')!
  const add = async (text: string) => {
    field.value += text
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  return { value, field, add }
}

async function write(pieces: Iterable<string>, rule: NumberRule) {
  const { value, field, add } = show(rule)
  for (const piece of pieces) await add(piece)
  const sent = value.value
  field.dispatchEvent(new Event('blur'))
  await nextTick()
  return [sent, field.value]
}

const price: NumberRule = { decimals: 2, max: 99999.99, maxLength: 8 }
const stock: NumberRule = { decimals: 0, max: 99999 }
const weight: NumberRule = { decimals: 1 }

test.each([
  ['12,50', price, '12.50', '12.50'],
  ['12,50.', price, '12.50', '12.50'],
  ['12。5', price, '12.5', '12.50'],
  ['１２．５', price, '12.5', '12.50'],
  ['1,250', price, '1250', '1250.00'],
  ['1,250.50', price, '1250.50', '1250.50'],
  ['0,125', price, '0.12', '0.12'],
  ['1,2345', price, '12345', '12345.00'],
  ['1,250', stock, '1250', '1250'],
  ['12,5', stock, '12', '12'],
  ['12.50', stock, '12', '12'],
  ['1,250', weight, '1250', '1250.0'],
  ['12,5', weight, '12.5', '12.5'],
])('%j is the same number typed and pasted', async (text, rule, sent, left) => {
  expect(await write(text, rule)).toEqual([sent, left])
  expect(await write([text], rule)).toEqual([sent, left])
})

test('a number from elsewhere takes the place of what is being typed', async () => {
  const { value, field, add } = show(price)
  await add('12,5')
  expect(field.value).toBe('12,5')
  value.value = '8'
  await nextTick()
  expect(field.value).toBe('8')
})
