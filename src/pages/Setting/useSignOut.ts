/*
 * Signs the user out once they have confirmed it; declining leaves the session alone.
 */
import { useSubmit } from '@/composables/useSubmit'
import { confirmDialog } from '@/platform/messages'
import { signOut } from '@/utils/signIn'

export const useSignOut = () =>
  useSubmit(async () => {
    if (await confirmDialog('确定退出当前账号吗？', { danger: true, confirmText: '退出' })) await signOut()
  })
