// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import type { ApiResponse } from '@/api/request'
import { stack, type PageEntry } from '@/platform/page/stack'
import { pageKey, type PageHandle } from '@/platform/page/usePage'
import type { AnyOrder, OrderKind } from './orderKind'
import StateChoice from './StateChoice.vue'

const order: AnyOrder = { id: 1, status: 1, paymentType: 2, createTime: '', quantity: 1 }

test('a list hears of a new state also when the card has gone from the screen meanwhile', async () => {
  const heard: number[] = []
  let answer: ((value: ApiResponse) => void) | undefined
  const isDrawn = ref(true)
  const props = {
    kind: {
      states: { 1: { label: '待付款' } },
      read: async () => ({ data: order }) as ApiResponse<AnyOrder>,
      pay: { due: () => 100 } as unknown as OrderKind<AnyOrder, never, never>['pay'],
    },
    order,
    choices: [{ label: '已付款', value: 2 }],
    done: '操作成功',
    set: () => new Promise<ApiResponse>((resolve) => (answer = resolve)),
    onChanged: (value: number) => heard.push(value),
  }
  const entry = { route: {}, backGuards: [] } as unknown as PageEntry
  stack.push(entry)
  const root = document.createElement('div')
  createApp(() => isDrawn.value && h(StateChoice, props))
    .provide(pageKey, { entry, element: ref(root) } as unknown as PageHandle)
    .mount(root.appendChild(document.createElement('div')))
  root.querySelector('button')!.click()
  await nextTick()
  root.querySelector<HTMLElement>('[role=option]')!.click()
  await vi.waitFor(() => expect(answer).toBeDefined())
  // On a slow line the chip shows that it is under way.
  await vi.waitFor(() => expect(root.querySelector('[aria-busy=true]')).not.toBeNull())
  isDrawn.value = false
  await nextTick()
  answer!({} as ApiResponse)
  await vi.waitFor(() => expect(heard).toEqual([2]))
})
