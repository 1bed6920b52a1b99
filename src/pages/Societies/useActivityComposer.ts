import { reactive, ref, toRaw } from 'vue'
import { createActivity, draftActivity, selectActivity, type ActivityForm } from '@/api/activity'
import { mayBeDone, toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { storage } from '@/platform/storage'
import { useClubStore } from '@/stores/club'
import { myId, useUserStore } from '@/stores/user'
import { copyOf } from '@/utils/changedFields'
import { publisher } from '@/utils/codes'
import { ownSociety } from '@/utils/ownSociety'
import { isMadeSince } from '@/utils/serverTime'

/** The activity being written, for the author's own society. What was kept as a draft goes on here. */
export function useActivityComposer() {
  const club = useClubStore()
  const draftKey = `activity_draft_${myId()}`
  const activity = reactive<ActivityForm>({ ...newActivity(), ...storage.get<ActivityForm>(draftKey) })
  const isPublished = ref(false)

  const record = (): ActivityForm => ({
    ...toRaw(activity),
    corporationId: club.clubInfo.id ?? '',
    tagIds: activity.tags.map((tag) => tag.id),
    atUserIds: activity.atUsers.map((friend) => friend.friendId),
  })

  const { busy, run } = useBusy()

  /** Rejects unless the server has taken it, so that nobody leaves what they wrote for it. */
  async function send(call: (activity: ActivityForm) => Promise<unknown>, failure: string) {
    const sent = await run(async () => {
      try {
        await ownSociety()
        const sent = copyOf(record())
        await call(sent)
        return sent
      } catch (reason) {
        return toastTimeout(reason, failure)
      }
    })
    if (!sent) throw new Error(failure)
    return sent
  }

  async function save() {
    storage.set(draftKey, await send(draftActivity, '保存草稿失败'))
    toast('保存草稿成功')
  }

  /** Sent without an answer: it may be out all the same. */
  let lost: { sent: ActivityForm; since: number } | undefined

  async function isOut({ sent, since }: NonNullable<typeof lost>) {
    const { data } = await selectActivity({ page: 1, size: 10, type: publisher.society, ordertype: 0, status: 1 })
    const myName = useUserStore().userInfo?.name
    const title = sent.title.trim()
    return (data ?? []).some(
      (row) => row.userName === myName && row.title === title && isMadeSince(row.createTime, since),
    )
  }

  /** What is out can't be changed: whoever has corrected it since must hear so, and keeps what they wrote. */
  async function publishOnce(sent: ActivityForm) {
    if (lost && (await isOut(lost))) {
      if (JSON.stringify(sent) === JSON.stringify(lost.sent)) return
      toast('活动已经发布')
      throw new Error('Published as it was before')
    }
    const since = Date.now()
    await createActivity(sent).catch((reason) => {
      if (mayBeDone(reason)) lost = { sent, since }
      throw reason
    })
  }

  async function publish() {
    await send(publishOnce, '保存失败')
    storage.remove(draftKey)
    isPublished.value = true
  }

  return { activity, busy, isPublished, save, publish }
}

const newActivity = (): ActivityForm => ({
  corporationId: '',
  title: '',
  content: '',
  tags: [],
  tagIds: [],
  ipAddress: '',
  coCreate: 0,
  coCreatorId: null,
  startTime: '',
  endTime: '',
  location: '',
  maxParticipant: 0,
  atUsers: [],
  atUserIds: [],
})
