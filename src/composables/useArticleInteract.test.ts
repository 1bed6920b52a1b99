import { beforeEach, expect, test, vi } from 'vitest'
import { cancelLikeArticle, likeArticle } from '@/api/articleInteract'
import { onAppEvent } from '@/platform/events'
import { transportCodes, TransportError } from '@/platform/http'
import { toast, toastInTurn } from '@/platform/messages'
import { awaitsLike, useLike } from './useArticleInteract'

vi.mock('@/api/articleInteract')
vi.mock('@/platform/messages')

const answer = { code: 200, success: true, message: '', data: undefined }

beforeEach(() => vi.clearAllMocks())

test('a double tap likes once, also when the card and the page are tapped', async () => {
  let settle!: (given: typeof answer) => void
  vi.mocked(likeArticle).mockReturnValue(new Promise((resolve) => (settle = resolve)))
  const first = useLike(['点赞成功', '取消点赞成功']).toggleLike({ id: 7, isLiked: false, likeNum: 7 })
  const second = useLike().toggleLike({ id: '7', isLiked: false, likeNum: 7 })
  settle(answer)
  expect(await Promise.all([first, second])).toEqual([{ isLiked: true, likeNum: 8 }, undefined])
  expect(likeArticle).toHaveBeenCalledTimes(1)
  expect(toast).toHaveBeenCalledWith('点赞成功')
})

test('whoever shows the post hears of a like once it is taken, and of none that failed', async () => {
  const heard = vi.fn()
  const stop = onAppEvent('updateArticleLike', heard)
  vi.mocked(likeArticle).mockRejectedValueOnce('动态不存在').mockResolvedValueOnce(answer)
  const post = { id: 6, isLiked: false, likeNum: 2 }
  await useLike().toggleLike(post)
  expect(heard).not.toHaveBeenCalled()
  await useLike().toggleLike(post)
  expect(heard.mock.calls).toEqual([[{ id: 6, isLiked: true, likeNum: 3 }]])
  stop()
})

test('a count never falls below nothing, and a failed call can be tried again', async () => {
  const { toggleLike } = useLike()
  vi.mocked(cancelLikeArticle).mockRejectedValueOnce('动态不存在').mockResolvedValueOnce(answer)
  const post = { id: 8, isLiked: true, likeNum: 0 }
  expect(await toggleLike(post)).toBeUndefined()
  expect(await toggleLike(post)).toEqual({ isLiked: false, likeNum: 0 })
})

test('a like without an answer is asked for once more, and told when none comes again, as nobody else tells it', async () => {
  const timeout = new TransportError(transportCodes.timeout, 'timeout')
  vi.mocked(likeArticle).mockRejectedValueOnce(timeout).mockResolvedValueOnce(answer)
  expect(await useLike().toggleLike({ id: 10, isLiked: false })).toEqual({ isLiked: true, likeNum: 1 })
  expect(toastInTurn).not.toHaveBeenCalled()
  vi.mocked(likeArticle).mockRejectedValueOnce(timeout).mockRejectedValueOnce(timeout)
  expect(await useLike().toggleLike({ id: 9, isLiked: false })).toBeUndefined()
  expect(toastInTurn).toHaveBeenCalledWith('操作失败')
})

test('a like shows that it is under way once it takes long, until its answer comes', async () => {
  vi.useFakeTimers()
  let settle!: (given: typeof answer) => void
  vi.mocked(likeArticle).mockReturnValue(new Promise((resolve) => (settle = resolve)))
  const liking = useLike().toggleLike({ id: 11, isLiked: false })
  await vi.advanceTimersByTimeAsync(399)
  expect(awaitsLike(11)).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect([awaitsLike('11'), awaitsLike(12)]).toEqual([true, false])
  settle(answer)
  await liking
  expect(awaitsLike(11)).toBe(false)
  vi.useRealTimers()
})
