import { ref } from 'vue'
import type { Article } from '@/api/article'
import { selectArticleInteract, type ArticleInteract, type CommentEntrance } from '@/api/articleInteract'
import { isQuiet, quietly } from '@/api/quietly'
import { toastTimeout } from '@/api/reasonText'
import { onAppEvent } from '@/platform/events'
import { sameId } from '@/utils/sameId'

/** A root comment, with the last full page of its replies that has arrived: a shorter one may grow. */
export type RootComment = ArticleInteract & { page?: number }

const repliesPerPage = 10

/** The comments of one post: all roots at once, replies page by page, what the reader sends put in at once. */
export function useComments({ id: articleId, originId }: Article, entrance: CommentEntrance) {
  const thread = { articleId, originId, entrance }
  const roots = ref<RootComment[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  /** The reader has blocked somebody or ended a block, and the replies that show don't know of it. */
  let isOutdated = false

  async function load() {
    const dropsReplies = isOutdated
    // What shows stays while it is read anew, and nobody hears that it couldn't be, unless they have asked.
    const fallback = isQuiet() && state.value === 'ready' ? 'ready' : 'failed'
    if (state.value !== 'ready') state.value = 'loading'
    const before = [...roots.value]
    try {
      const arrived = (await selectArticleInteract(thread)).data ?? []
      const sentMeanwhile = roots.value.filter(
        (root) => !before.includes(root) && !arrived.some(({ id }) => sameId(id, root.id)),
      )
      roots.value = [...sentMeanwhile, ...arrived.map((row) => renewed(row, dropsReplies))]
      if (dropsReplies) isOutdated = false
      state.value = 'ready'
    } catch {
      state.value = fallback
    }
  }

  /** Whoever is answering a root holds on to it, and replies that are shown stay unless some may be of the blocked. */
  function renewed(row: ArticleInteract, dropsReplies: boolean): RootComment {
    const known = roots.value.find(({ id }) => sameId(id, row.id))
    if (!known) return row
    if (dropsReplies) return Object.assign(known, { articleInteractDtos: [], page: undefined }, row)
    const { articleInteractDtos: replies } = known
    return Object.assign(known, row, replies?.length && { articleInteractDtos: replies })
  }

  /** Reads everything anew, after a comment whose answer got lost. `answered`: the root that it was to go under. */
  async function renew(answered?: RootComment) {
    await load()
    if (answered) await expand(answered)
  }
  void load()
  onAppEvent('block-changed', () => {
    isOutdated = true
    void quietly(load)
  })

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
      if (replies.length < repliesPerPage) root.replyCount = root.articleInteractDtos.length
      else root.page = page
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
    parentNode.replyCount = (Number(parentNode.replyCount) || 0) + 1
  }

  return { roots, state, load, renew, expand, addComment, applySubmittedComment }
}

/** How many replies the server has beyond those that are shown. */
export function repliesLeft({ replyCount, articleInteractDtos }: RootComment) {
  const shown = articleInteractDtos?.length ?? 0
  return shown ? Math.max(0, (replyCount ?? 0) - shown) : 0
}
