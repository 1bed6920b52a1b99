// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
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

test.each([
  ['in view', 90, '75%'],
  ['half above its list, which begins beneath a bar', 60, '133.33%'],
])('a picture of unknown size that comes to a card %s', async (_, top, height) => {
  const found: unknown[] = []
  const page = mountOnPage(() =>
    h('div', { class: 'pellu-scroll-view' }, [
      h(ContentCar, {
        imageUrl: '/cover.webp',
        sharedTransitionType: 'article',
        onClick: () => found.push(takeSharedTransitionRect('article')),
      }),
    ]),
  )
  const card = page.querySelector<HTMLElement>('.content-car')!
  card.getBoundingClientRect = () => new DOMRect(12, top, 170, 240)
  const picture = card.querySelector('img')!
  Object.defineProperties(picture, { naturalWidth: { value: 400 }, naturalHeight: { value: 300 } })
  picture.dispatchEvent(new Event('load'))
  await nextTick()
  expect(card.querySelector<HTMLElement>('.picture')!.style.paddingTop).toBe(height)
  card.click()
  expect(found).toMatchObject([{ naturalWidth: 400, naturalHeight: 300, imageMode: 'widthFix' }])
})

test('the heart is not the card', () => {
  const onLike = vi.fn()
  const onClick = vi.fn()
  const page = mountOnPage(() => h(ContentCar, { title: '谷子', onLike, onClick }))
  page.querySelector('button')!.click()
  expect([onLike.mock.calls.length, onClick.mock.calls.length]).toEqual([1, 0])
})
