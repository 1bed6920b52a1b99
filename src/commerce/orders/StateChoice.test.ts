// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import StateChoice from './StateChoice.vue'

test('a list hears of a new state also when the card has gone from the screen meanwhile', async () => {
  const heard: number[] = []
  let answer: (value: unknown) => void
  const isDrawn = ref(true)
  const props = {
    label: '待付款',
    choices: [{ label: '已付款', value: 2 }],
    done: '操作成功',
    set: () => new Promise((resolve) => (answer = resolve)),
    onChanged: (value: number) => heard.push(value),
  }
  const root = document.createElement('div')
  createApp(() => isDrawn.value && h(StateChoice, props)).mount(root)
  root.querySelector('button')!.click()
  await nextTick()
  root.querySelector<HTMLElement>('[role=option]')!.click()
  isDrawn.value = false
  await nextTick()
  answer!({})
  await new Promise((resolve) => setTimeout(resolve))
  expect(heard).toEqual([2])
})
