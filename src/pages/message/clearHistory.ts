import { confirmDialog, toast } from '@/platform/messages'
import { myId } from '@/stores/user'
import { clearConversation, readConversation, refreshTabBarUnread } from '@/utils/chatStorge'

/** Deletes a conversation's messages from this phone when the user means it; `cleared` tells whoever shows them. */
export async function clearHistory(conversationKey: string, cleared: () => void) {
  const meant = readConversation(conversationKey)
  if (!(await confirmDialog('聊天记录清除后无法找回，是否确认清除？', { danger: true }))) return
  clearConversation(conversationKey, myId(), meant)
  cleared()
  refreshTabBarUnread()
  toast('已清除聊天记录')
}
