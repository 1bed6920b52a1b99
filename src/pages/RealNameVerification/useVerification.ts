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
import type { UserInfo } from '@/stores/session'
import { realNameState } from '@/utils/codes'
import { refreshUserInfo } from '@/utils/signIn'

const readingTime = 600

/** How a check stands is the server's to say: the user's record tells it to every page. */
const readOutcome = () => refreshUserInfo().catch((reason) => console.warn('The record was not read again', reason))

/** Proves who somebody is, by their face or by photos. Settles when the page has gone, or has to stay. */
export function useVerification() {
  const backSoon = useBackSoon()

  async function finish(record: UserInfo | void) {
    const hasFailed = record?.certifyStatus === realNameState.failed
    toast(hasFailed ? '认证失败' : '认证完成，请等待审核')
    await backSoon(readingTime)
  }

  async function sendPhotos(record: RealNameRecord, photos: string[]) {
    await specialVerifyUserReal({ ...record, certifyPic: JSON.stringify(photos) })
    await finish(await readOutcome())
  }

  async function showFace(record: RealNameRecord) {
    const metaInfo = await getFaceCheckInfo()
    if (metaInfo === undefined) {
      return toast('实人认证模块未加载，请确认 Xcode 已链接 FinTechFaceVerifyModule 后重新打包')
    }
    const { data: certifyId } = await initFaceVerifyUserReal({ ...record, metaInfo })
    if (!certifyId) throw new Error('网络波动异常，请重试')
    if (await checkFace(certifyId)) return finish(await readOutcome())

    toast('认证失败')
    await faceVerifyFailUserReal({ certifyId })
    await readOutcome()
    await backSoon(readingTime)
  }

  async function verify(record: RealNameRecord, photos?: string[]) {
    try {
      await (photos ? sendPhotos(record, photos) : showFace(record))
    } catch (reason) {
      const outcome = await readOutcome()
      // Only the answer got lost: there is nothing left to send.
      if (outcome?.isRealName) return finish(outcome)
      toastReason(reason, photos ? '' : '认证失败，请重试')
    }
  }

  return { verify }
}
