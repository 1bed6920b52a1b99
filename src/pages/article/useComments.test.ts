import { expect, test, vi } from 'vitest'
import type { Article } from '@/api/article'
import { selectArticleInteract, type ArticleInteract } from '@/api/articleInteract'
import { quietly } from '@/api/quietly'
import { emitAppEvent } from '@/platform/events'
import { repliesLeft, useComments } from './useComments'

vi.mock('@/api/articleInteract')

const reply = (id: number) => ({ id }) as ArticleInteract
const answer = (data: unknown) => ({ code: 200, success: true, message: '', data: data as ArticleInteract[] })
const pages = [Array.from({ length: 10 }, (_, index) => reply(index + 1)), [reply(11), reply(12)]]

test('every reply shows once, whatever failed or was written in between', async () => {
  // Some servers write counters as texts.
  const root = { ...reply(100), replyCount: '12', articleInteractDtos: [reply(1)] }
  const unanswered = { ...reply(200), articleInteractDtos: null }
  vi.mocked(selectArticleInteract).mockResolvedValueOnce(answer([root, unanswered]))
  const comments = useComments({ id: 5 } as Article, undefined)
  await vi.waitFor(() => expect(comments.roots.value).toHaveLength(2))
  expect(repliesLeft(comments.roots.value[1]!)).toBe(0)
  const shown = comments.roots.value[0]!
  expect(repliesLeft(shown)).toBe(11)

  comments.applySubmittedComment(reply(13), { parentNode: shown })
  expect(repliesLeft(shown)).toBe(11)

  vi.mocked(selectArticleInteract).mockRejectedValueOnce('500')
  await comments.expand(shown)
  vi.mocked(selectArticleInteract).mockImplementation(async ({ page }) =>
    answer(page ? pages[page - 1] : [{ ...root, replyCount: 13 }, unanswered]),
  )
  await Promise.all([comments.expand(shown), comments.expand(shown)])
  expect(repliesLeft(shown)).toBe(2)
  // Each return to the page reads them anew.
  for (let visit = 0; visit < 2; visit++) await comments.load()
  await comments.expand(shown)
  expect(shown.articleInteractDtos!.map(({ id }) => id)).toEqual([13, ...Array.from({ length: 12 }, (_, i) => i + 1)])
  expect(repliesLeft(shown)).toBe(0)
})

test('a comment whose answer got lost is found, and whoever answers a root goes on doing so', async () => {
  vi.mocked(selectArticleInteract).mockResolvedValueOnce(
    answer([{ ...reply(100), replyCount: 1, articleInteractDtos: [reply(1)] }]),
  )
  const comments = useComments({ id: 5 } as Article, undefined)
  await vi.waitFor(() => expect(comments.roots.value).toHaveLength(1))
  const answered = comments.roots.value[0]!
  vi.mocked(selectArticleInteract).mockResolvedValueOnce(answer([reply(1)]))
  await comments.expand(answered)

  vi.mocked(selectArticleInteract)
    .mockResolvedValueOnce(answer([reply(101), { ...reply(100), replyCount: 2, articleInteractDtos: [reply(1)] }]))
    .mockResolvedValueOnce(answer([reply(1), reply(2)]))
  await comments.renew(answered)
  expect(comments.roots.value.map(({ id }) => id)).toEqual([101, 100])
  expect(comments.roots.value[1]).toBe(answered)
  expect(answered.articleInteractDtos!.map(({ id }) => id)).toEqual([1, 2])
})

test('after a block the replies go once there are others, not before', async () => {
  const root = (replyId: number) => answer([{ ...reply(100), replyCount: 1, articleInteractDtos: [reply(replyId)] }])
  const select = vi.mocked(selectArticleInteract).mockResolvedValueOnce(root(1))
  const { roots, load } = useComments({ id: 5 } as Article, undefined)
  await vi.waitFor(() => expect(roots.value).toHaveLength(1))
  const shown = () => roots.value[0]!.articleInteractDtos
  select.mockRejectedValue('500')
  emitAppEvent('block-changed')
  await load()
  expect(shown()).toEqual([reply(1)])
  for (const id of [2, 3]) {
    select.mockResolvedValue(root(id))
    await load()
  }
  expect(shown()).toEqual([reply(2)])
})

test('comments that show don’t read as missing after a look that nobody asked for', async () => {
  vi.mocked(selectArticleInteract).mockResolvedValueOnce(answer([reply(100)]))
  const { state, load } = useComments({ id: 5 } as Article, undefined)
  await vi.waitFor(() => expect(state.value).toBe('ready'))
  vi.mocked(selectArticleInteract).mockRejectedValueOnce('500').mockRejectedValueOnce('500')
  await quietly(load)
  expect(state.value).toBe('ready')
  await load()
  expect(state.value).toBe('failed')
})
