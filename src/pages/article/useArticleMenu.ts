import { computed, ref, type Ref } from 'vue'
import { deleteArticle, type Article } from '@/api/article'
import { toastTimeout } from '@/api/reasonText'
import { ownerActions, type ShareItem } from '@/components/ShareActionPopup/shareItems'
import { emitAppEvent } from '@/platform/events'
import { confirmDialog, toast } from '@/platform/messages'
import { goBackPast, pageAddress, usePage, type PagePath } from '@/platform/page'
import { fileAddress } from '@/utils/fileAddress'
import { openReport } from '@/utils/openReport'
import { picturesOf } from '@/utils/postMedia'
import { sameId } from '@/utils/sameId'
import { shareWays } from '@/utils/shareWays'

const readerActions: ShareItem[] = [{ key: 'report', label: '举报', image: '/static/images/profileIcon/report.png' }]

const postPages: PagePath[] = ['/pages/article/article', '/pages/article/video']

interface ArticleKind {
  /** The post's page. */
  path: PagePath
  deleteQuestion: string
  edit: (article: Article) => Promise<unknown>
}

/** The share sheet of a post: where to send it, and what its author or its reader can do with it. */
export function useArticleMenu(article: Ref<Article | undefined>, { path, deleteQuestion, edit }: ArticleKind) {
  const { isOnTop } = usePage()
  const open = ref(false)
  const actions = computed(() => (article.value?.isAuthor ? ownerActions : readerActions))

  async function remove({ id }: Article) {
    if (!(await confirmDialog(deleteQuestion, { danger: true }))) return
    try {
      await deleteArticle(id)
    } catch (reason) {
      return toastTimeout(reason)
    }
    toast('删除成功')
    // An edited post lies on the page that it was edited from.
    if (isOnTop()) await goBackPast(({ path, query }) => postPages.includes(path) && sameId(query.id, id))
    // Only now: the page's picture flies back onto the card.
    emitAppEvent('article-deleted', id)
  }

  const choicesOf = (post: Article): Record<string, () => Promise<unknown>> => ({
    ...shareWays(
      { type: 'article', url: pageAddress(path, { id: post.id }) },
      { title: post.title, summary: post.content, image: fileAddress(picturesOf(post)[0]) },
    ),
    edit: () => edit(post),
    delete: () => remove(post),
    report: () => openReport('post', post.id),
  })

  async function choose({ item }: { item: ShareItem }) {
    if (!article.value) return
    try {
      await choicesOf(article.value)[item.key]?.()
    } catch (reason) {
      // Refused calls have told the user already, and whoever leaves another app's sheet knows it.
      console.warn('The choice was not carried out', item.key, reason)
    }
  }

  return { open, actions, choose }
}
