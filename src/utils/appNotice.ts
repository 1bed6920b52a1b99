/*
 * Fetches the latest notice, decides whether it may be shown, and remembers on this phone which
 * ones were dismissed. A check puts the notice into the shared state, and dismissing reads its id
 * from there.
 */
import { reactive } from 'vue'
import { getLastSystemNotice, type SystemNotice } from '@/api/systemNotice'
import { storage } from '@/platform/storage'
import { readMoment } from './serverTime'

const acknowledgedKey = 'acknowledged_notices'

export const appNoticeState = reactive({
  visible: false,
  checking: false,
  notice: { id: '', content: '', endTime: '' } as SystemNotice,
})

/** Shows the latest notice over the home page, once in its life on this phone. */
export async function checkLatestNotice() {
  // Tested and set before the first await, so two calls close together send one request.
  if (appNoticeState.checking || appNoticeState.visible) return
  appNoticeState.checking = true
  try {
    const { data } = await getLastSystemNotice()
    if (!shouldShowNotice(data)) return
    // Set before visible, so the old notice never appears.
    appNoticeState.notice = data
    appNoticeState.visible = true
  } catch (error) {
    console.warn('获取最新公告失败', error)
  } finally {
    appNoticeState.checking = false
  }
}

export function dismissAppNotice() {
  // Ids are kept as text, so 12 and "12" are the same notice.
  storage.set(acknowledgedKey, [...acknowledged(), String(appNoticeState.notice.id)])
  appNoticeState.visible = false
}

const acknowledged = () => storage.get<string[]>(acknowledgedKey) ?? []

/**
 * The first condition must stay first: the assertions after it rely on a notice being there.
 */
export const shouldShowNotice = (notice?: Partial<SystemNotice> | null): notice is SystemNotice =>
  Boolean(notice?.id && notice.content) && !acknowledged().includes(String(notice!.id)) && !hasEnded(notice!.endTime)

/** A notice whose end can't be read has none. */
function hasEnded(endTime: SystemNotice['endTime']) {
  const end = readMoment(endTime)
  return end !== undefined && end.getTime() < Date.now()
}
