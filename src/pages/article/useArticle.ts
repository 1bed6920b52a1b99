import { getArticle, type Article } from '@/api/article'
import { toggleFollow } from '@/composables/toggleFollow'
import { useRecord } from '@/composables/useRecord'
import { onAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { onPageShow } from '@/platform/page'
import { blockedText } from '@/utils/blockedText'
import { openUser } from '@/utils/openUser'
import { sameId } from '@/utils/sameId'

/** How both post pages are opened. */
interface ArticleQuery {
  id: string
  /** 1 from a society, 2 from a circle. */
  originType?: string
}

/** A like or a collect that the server has taken: 1 given, −1 taken back. */
export interface ArticleAction {
  type: 'like' | 'collect'
  num: 1 | -1
}

type ShownArticle = Article & { isFollowed: boolean }

const isBlocked = (reason: unknown) => Object.values<unknown>(blockedText).includes(reason)

/** One post with what its reader does to it. */
export function useArticle({ id, originType }: ArticleQuery) {
  const record = useRecord<ShownArticle>(async () => {
    if (!id) throw new Error('动态不存在或已删除')
    const answer = await getArticle({ id, originType: Number(originType) || 0 })
    if (!answer.data) {
      toast('加载失败')
      throw new Error('No post came')
    }
    const { files, tags, atUsers, isAttentionAuthor } = answer.data
    const lists = { files: files ?? [], tags: tags ?? [], atUsers: atUsers ?? [] }
    return { ...answer, data: { ...answer.data, ...lists, isFollowed: Boolean(isAttentionAuthor) } }
  }, isBlocked)
  const { data: article, reload, change } = record
  onPageShow(({ returning }) => void (returning && reload()))

  /** The footer has changed the record itself; this drops an answer that does not know of it yet. */
  const onAction = () => change({})
  // It may have been liked on a card or on another page of it.
  onAppEvent('updateArticleLike', ({ id: likedId, ...like }) => void (sameId(likedId, id) && change(like)))
  onAppEvent('follow-changed', ({ userId, isFollowed }) =>
    change((post) => (sameId(post.userId, userId) ? { isFollowed } : undefined)),
  )

  const countComment = () => change({ commentNum: (Number(article.value?.commentNum) || 0) + 1 })

  const follow = () => toggleFollow(article.value?.userId, article.value?.isFollowed)

  const openAuthor = () => openUser(article.value?.userId)

  return { ...record, article, onAction, countComment, follow, openAuthor }
}
