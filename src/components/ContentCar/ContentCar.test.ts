// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { mountOnPage } from '@/platform/page/mountOnPage'
import { takeSharedTransitionRect } from '@/utils/sharedTransition'
import ContentCar from './ContentCar.vue'

vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(12, 90, 170, 240))

test('one tap opens one page, which finds the box of the card', () => {
  const found: unknown[] = []
  const page = mountOnPage(() =>
    h(ContentCar, {
      imageUrl: '/cover.webp?w=720&h=960',
      sharedTransitionType: 'article',
      onClick: () => found.push(takeSharedTransitionRect('article')),
    }),
  )
  page.querySelector<HTMLElement>('.content-car')!.click()
  expect(found).toMatchObject([{ left: 12, width: 170, imageMode: 'aspectFill', naturalWidth: 720 }])
})

test('the heart is not the card', () => {
  const onLike = vi.fn()
  const onClick = vi.fn()
  const page = mountOnPage(() => h(ContentCar, { title: '谷子', onLike, onClick }))
  page.querySelector('button')!.click()
  expect([onLike.mock.calls.length, onClick.mock.calls.length]).toEqual([1, 0])
})
