import { computed, ref, type Ref } from 'vue'
import { deleteArticle, type Article } from '@/api/article'
import { ownerActions, type ShareItem } from '@/components/ShareActionPopup/shareItems'
import { config } from '@/config'
import { confirmDialog, toast } from '@/platform/messages'
import { goBack, openPage, pageAddress } from '@/platform/page'
import { shareToQQ, shareToWechat } from '@/platform/sharing'
import { copyShareCommand } from '@/utils/shareCommand'

const readerActions: ShareItem[] = [{ key: 'report', label: '举报', icon: 'flag' }]

interface ArticleKind {
  /** The post's page. */
  path: string
  deleteQuestion: string
  edit: (article: Article) => Promise<unknown>
}

/** The share sheet of a post: where to send it, and what its author or its reader can do with it. */
export function useArticleMenu(article: Ref<Article | undefined>, { path, deleteQuestion, edit }: ArticleKind) {
  const open = ref(false)
  const actions = computed(() => (article.value?.isAuthor ? ownerActions : readerActions))

  const copy = ({ id }: Article) => copyShareCommand({ type: 'article', url: pageAddress(path, { id }) })

  const shareLink = ({ title, content: summary, files: [file] }: Article, scene: 'chat' | 'timeline') => {
    const image = (typeof file === 'string' ? file : file?.filePath) || '/static/images/logo/102x102.png'
    return shareToWechat({ kind: 'link', address: config.appInfo.OfficialWebsite, title, summary, image }, scene)
  }

  async function remove({ id }: Article) {
    if (!(await confirmDialog(deleteQuestion, { title: '提示' }))) return
    await deleteArticle(id)
    toast('删除成功')
    await goBack()
  }

  const choices: Record<string, (article: Article) => Promise<unknown>> = {
    edit,
    delete: remove,
    report: ({ id }) => openPage('/pages/Report/index', { reportType: 2, reportId: id }),
    copy,
    wechat: (post) => shareLink(post, 'chat'),
    moments: (post) => shareLink(post, 'timeline'),
    qq: async (post) => shareToQQ({ kind: 'text', text: await copy(post) }),
  }

  async function choose({ item }: { item: ShareItem }) {
    if (!article.value) return
    try {
      await choices[item.key]?.(article.value)
    } catch (reason) {
      // Refused calls have told the user already, and whoever leaves another app's sheet knows it.
      console.warn('The choice was not carried out', item.key, reason)
    }
  }

  return { open, actions, choose }
}
