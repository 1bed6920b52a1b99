import { toast } from '@/platform/messages'
import { openRoute, type PageQuery } from '@/platform/page'

/** Opens the page that a text or a banner names, or says that there is none. */
export async function openLinkedPage(address: string, params?: PageQuery) {
  try {
    await openRoute(address, params)
  } catch (error) {
    console.warn('A link leads nowhere', address, error)
    toast('页面打开失败')
  }
}
