import { toastReason } from '@/api/reasonText'
import {
  faceVerifyFailUserReal,
  initFaceVerifyUserReal,
  specialVerifyUserReal,
  type RealNameRecord,
} from '@/api/userReal'
import { useBackSoon } from '@/composables/useBackSoon'
import { checkFace, getFaceCheckInfo } from '@/platform/faceCheck'
import { toast } from '@/platform/messages'
import { refreshUserInfo } from '@/utils/signIn'

const readingTime = 600

/** The two ways to prove who one is. Each settles when the page has gone, or has to stay. */
export function useVerification() {
  const backSoon = useBackSoon()

  /** What the outcome is, the user's record says; where it can't be read, the next page that needs it asks again. */
  async function leave(words: string) {
    await refreshUserInfo().catch((reason) => console.warn('The record was not read again', reason))
    if (words) toast(words)
    await backSoon(readingTime)
  }
  const finish = () => leave('认证完成，请等待审核')

  async function sendPhotos(record: RealNameRecord, photos: string[]) {
    await specialVerifyUserReal({ ...record, certifyPic: JSON.stringify(photos) })
    await finish()
  }

  async function showFace(record: RealNameRecord) {
    let certifyId: string | null
    let isPassed: boolean
    try {
      const metaInfo = await getFaceCheckInfo()
      if (metaInfo === undefined)
        return toast('实人认证模块未加载，请确认 Xcode 已链接 FinTechFaceVerifyModule 后重新打包')
      certifyId = (await initFaceVerifyUserReal({ ...record, metaInfo })).data
      if (!certifyId) return toast('网络波动异常，请重试')
      isPassed = await checkFace(certifyId)
    } catch (reason) {
      return toastReason(reason, '认证失败，请重试')
    }
    if (isPassed) return finish()
    toast('认证失败')
    await faceVerifyFailUserReal({ certifyId })
    await leave('')
  }

  return { sendPhotos, showFace }
}
