// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import type { ArticleRow } from '@/api/article'
import ArticleFeed from '@/components/ArticleFeed/ArticleFeed.vue'
import { usePagedList } from '@/composables/usePagedList'
import { mountOnPage } from '@/platform/page/mountOnPage'

const drawn = vi.hoisted(() => [] as number[])
vi.mock('@/components/ContentCar/likeText', () => ({ likeText: (likes: number) => drawn.push(likes) }))
vi.mock('@/platform/page')

test('a new page is drawn one card with every other frame, and the cards above it are left alone', async () => {
  const frames: FrameRequestCallback[] = []
  vi.stubGlobal('requestAnimationFrame', (draw: FrameRequestCallback) => frames.push(draw))
  vi.stubGlobal('IntersectionObserver', class { observe() {} disconnect() {} }) // prettier-ignore
  const list = usePagedList<ArticleRow>({
    load: async (page, size) => {
      const data = Array.from({ length: size }, (_, at) => ({ id: page * 100 + at, likeNum: page * 100 + at }))
      return { code: 200, success: true, message: '', data: data as ArticleRow[] }
    },
  })
  mountOnPage(() => h(ArticleFeed, { list }))

  async function drawFrames() {
    const cards = []
    while (frames.length) {
      drawn.length = 0
      frames.shift()!(0)
      await nextTick()
      cards.push([...drawn])
    }
    return cards
  }
  await list.refresh()
  await nextTick()
  await drawFrames()
  await list.more()
  await nextTick()
  expect(await drawFrames()).toEqual([[200], [], [201], [], [202], [], [203], [], [204], [], [205], [], [206], [], [207], [], [208], [], [209]]) // prettier-ignore
})
