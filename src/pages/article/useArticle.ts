import { getArticle, type Article } from '@/api/article'
import { toggleFollow, useCollect, useLike } from '@/composables/useArticleInteract'
import { useRecord } from '@/composables/useRecord'
import { onPageShow, usePage } from '@/platform/page'
import { openUser } from '@/utils/openUser'

/** How both post pages are opened. */
export interface ArticleQuery {
  id: string
  /** 1 from a society, 2 from a circle. */
  originType?: string
  /** The card's place in the opener's list. */
  index?: string
}

type ShownArticle = Article & { isFollowed: boolean }

/** One post with what its reader does to it. `says`: the page tells of a like or a collect, not only its colour. */
export function useArticle({ id, originType, index }: ArticleQuery, says: boolean) {
  const { opener } = usePage()
  const { toggleLike } = useLike(says ? ['点赞成功', '取消点赞成功'] : null)
  const { toggleCollect } = useCollect(says ? ['收藏成功', '取消收藏成功'] : null)

  const record = useRecord<ShownArticle>(async () => {
    if (!id) throw new Error('帖子不存在或已删除')
    const answer = await getArticle({ id, originType: Number(originType) || 0 })
    if (!answer.data) throw new Error('加载失败')
    const { files, tags, atUsers, isAttentionAuthor } = answer.data
    const lists = { files: files ?? [], tags: tags ?? [], atUsers: atUsers ?? [] }
    return { ...answer, data: { ...answer.data, ...lists, isFollowed: Boolean(isAttentionAuthor) } }
  })
  const { data: article, reload, change } = record
  onPageShow(({ returning }) => void (returning && reload()))

  async function like() {
    const changed = article.value && (await toggleLike(article.value))
    if (!changed) return
    change(changed)
    opener.emit('updateArticleLike', Number(index) || 0)
  }

  async function collect() {
    if (article.value) change(await toggleCollect(article.value))
  }

  async function follow() {
    const isFollowed = await toggleFollow(article.value?.userId, article.value?.isFollowed)
    if (isFollowed !== undefined) change({ isFollowed })
  }

  const openAuthor = () => openUser(article.value?.userId)

  return { ...record, article, like, collect, follow, openAuthor }
}
