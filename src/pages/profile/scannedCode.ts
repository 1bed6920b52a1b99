/*
 * Scans a code and acts on what it says. The scanned text is parsed into a flat payload, the first
 * entry of the table whose test fits it is run, and that entry opens a page, calls the server or
 * only shows a message. Failures of the scanner and failures of the action are caught apart, so
 * each gets its own message.
 */
import { scanQrCodeBooth } from '@/api/booth'
import { joinChatGroup } from '@/api/chatGroup'
import { toastTimeout } from '@/api/reasonText'
import { toast, withOverlay } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { scanCode, type CodeKind } from '@/platform/scanner'
import { openUser } from '@/utils/openUser'

type Payload = Record<string, string | undefined>

/** What each kind of the app's own codes leads to; the first that fits counts. */
const kinds: { fits: (code: Payload) => boolean; open: (code: Payload) => unknown }[] = [
  {
    fits: ({ type }) => type === 'userInfo',
    open: ({ userId }) => openUser(userId),
  },
  {
    fits: ({ type }) => type === 'group',
    open: ({ groupId }) => openPage('/pages/GroupOrderdetails/index', { groupId }),
  },
  {
    fits: ({ orderType }) => orderType === 'stall',
    // The server call comes first: when it rejects, neither the success message nor the page
    // follows, and openScannedCode reports the reason.
    async open(code) {
      await withOverlay('加载中...', () => scanQrCodeBooth(code))
      toast('扫码成功')
      await openPage('/pages/StallOrderdetails/index', { stallId: code.id })
    },
  },
  {
    fits: ({ orderType }) => orderType === 'StallOrder',
    open: () => toast('请进入摊位管理后台进行扫码核销'),
  },
  {
    fits: ({ type }) => type === 'Message_group',
    async open({ groupId = '' }) {
      await joinChatGroup(groupId)
      toast('加入群聊成功')
      // The code's `itemId` belongs to whoever showed it, and its name and picture may be anything.
      await openPage('/pages/message/group-chat', { groupId })
    },
  },
  {
    fits: ({ type }) => type === 'shop',
    open: ({ shopId }) => openPage('/pages/StoreOrderdetails/index', { shopId }),
  },
]

interface Scan {
  kinds: CodeKind[]
  failed: string
  cancelled?: string
}

export async function scanAndOpen({ kinds: accepted, failed, cancelled }: Scan) {
  let text: string | undefined
  try {
    text = await scanCode({ kinds: accepted })
  } catch (error) {
    console.warn('Scanning failed', error)
    return toast(failed)
  }
  // No text and no error counts as a cancelled scan, which stays silent unless the caller gave
  // words for it.
  if (text) await openScannedCode(text)
  else if (cancelled) toast(cancelled)
}

/** Opens what a code of this app stands for; any other code does nothing. */
async function openScannedCode(text: string) {
  const code = readCode(text)
  try {
    // Without the await, a rejection from an async action would escape this catch. When nothing
    // fits, find gives undefined and the call is skipped.
    await kinds.find(({ fits }) => fits(code))?.open(code)
  } catch (reason) {
    console.warn('The scanned code was refused', reason)
    toastTimeout(reason)
  }
}

function readCode(text: string): Payload {
  try {
    // The text "null" is valid JSON, and destructuring null in the tests would throw, hence the
    // empty payload.
    return (JSON.parse(text) as Payload | null) ?? {}
  } catch {
    return {}
  }
}
