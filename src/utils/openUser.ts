import { openPage, switchTab } from '@/platform/page'
import type { Id } from './sameId'
import { isCurrentUser } from './validate'

/**
 * Opens a user's page; one's own is the profile tab. The id may come from a text that a stranger wrote and ends up in
 * the path of a call, so anything that is no id opens nothing.
 */
export async function openUser(id: Id | null | undefined) {
  if (!/^[\w-]+$/.test(String(id ?? ''))) return
  if (isCurrentUser(id)) await switchTab('/pages/profile/index')
  else await openPage('/pages/profile/ViewDetails', { userId: id! })
}
