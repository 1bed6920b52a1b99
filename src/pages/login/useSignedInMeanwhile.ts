import type { Ref } from 'vue'
import { onPageShow } from '@/platform/page'
import { getAccessToken } from '@/stores/session'
import { leaveSignInPage } from '@/utils/signIn'

/** Whoever reads the agreement while the sign-in is under way comes back to this page signed in, and goes on. */
export const useSignedInMeanwhile = (busy: Ref<boolean>, redirect?: string) =>
  onPageShow(({ returning }) => {
    if (returning && !busy.value && getAccessToken()) void leaveSignInPage(redirect)
  })
