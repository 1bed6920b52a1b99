// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import QuantityStepper from './QuantityStepper.vue'

test('only what the user changes is told, and never a number out of bounds', async () => {
  const quantity = ref(2)
  const told: number[] = []
  const root = document.createElement('div')
  createApp(() =>
    h(QuantityStepper, {
      min: 2,
      max: 5,
      modelValue: quantity.value,
      'onUpdate:modelValue': (next: number) => (quantity.value = next),
      onChange: (next: number) => told.push(next),
    }),
  ).mount(root)
  const field = root.querySelector('input')!
  const type = async (text: string) => {
    field.dispatchEvent(new Event('focus'))
    field.value = text
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new Event('blur'))
    await nextTick()
  }

  root.querySelector<HTMLElement>('[aria-label="增加"]')!.click()
  await nextTick()
  await type('9')
  await type('5')
  await type('')
  expect(told).toEqual([3, 5, 2])
  expect(field.value).toBe('2')

  quantity.value = 4
  await nextTick()
  expect(told).toHaveLength(3)
})
