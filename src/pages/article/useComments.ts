import { ref } from 'vue'
import type { Article } from '@/api/article'
import { selectArticleInteract, type ArticleInteract, type CommentEntrance } from '@/api/articleInteract'
import { toastTimeout } from '@/api/reasonText'
import { sameId } from '@/utils/sameId'

/** A root comment, with the last page of its replies that has arrived. */
export type RootComment = ArticleInteract & { page?: number }

const repliesPerPage = 10

/** The comments of one post: all roots at once, replies page by page, what the reader sends put in at once. */
export function useComments({ id: articleId, originId }: Article, entrance: CommentEntrance) {
  const thread = { articleId, originId, entrance }
  const roots = ref<RootComment[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')

  async function load() {
    state.value = 'loading'
    try {
      const { data } = await selectArticleInteract(thread)
      // Comments sent meanwhile stay in front.
      roots.value = [
        ...roots.value,
        ...(data ?? []).filter(({ id }) => !roots.value.some((root) => sameId(root.id, id))),
      ]
      state.value = 'ready'
    } catch {
      state.value = 'failed'
    }
  }
  void load()

  const expanding = new Set<RootComment>()

  /** The next page of replies. Some are known already: one comes with the root, and the reader may have written some. */
  async function expand(root: RootComment) {
    if (expanding.has(root)) return
    expanding.add(root)
    try {
      const page = (root.page ?? 0) + 1
      const query = { ...thread, parentId: root.id, page, size: repliesPerPage }
      const replies = (await selectArticleInteract(query)).data ?? []
      const known = root.articleInteractDtos ?? []
      root.articleInteractDtos = [...known, ...replies.filter(({ id }) => !known.some((reply) => sameId(reply.id, id)))]
      root.page = page
      if (replies.length < repliesPerPage) root.replyCount = root.articleInteractDtos.length
    } catch (reason) {
      // The same page is asked for next time.
      toastTimeout(reason)
    } finally {
      expanding.delete(root)
    }
  }

  function addComment(comment: ArticleInteract) {
    roots.value.unshift(comment)
  }

  /** Files a sent comment under the root that it answers, or on top. */
  function applySubmittedComment(comment: ArticleInteract, { parentNode }: { parentNode?: RootComment } = {}) {
    if (!parentNode) return addComment(comment)
    parentNode.articleInteractDtos = [comment, ...(parentNode.articleInteractDtos ?? [])]
    parentNode.replyCount = (parentNode.replyCount ?? 0) + 1
  }

  return { roots, state, load, expand, addComment, applySubmittedComment }
}

/** How many replies the server has beyond those that are shown. */
export function repliesLeft({ replyCount, articleInteractDtos }: RootComment) {
  const shown = articleInteractDtos?.length ?? 0
  return shown ? Math.max(0, (replyCount ?? 0) - shown) : 0
}
