import { onBeforeUnmount, reactive, ref, toRaw } from 'vue'
import { createActivity, draftActivity, selectActivity, type ActivityForm } from '@/api/activity'
import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { createSending } from '@/hooks/createSending'
import { toast } from '@/platform/messages'
import { storage } from '@/platform/storage'
import { useClubStore } from '@/stores/club'
import { myId, useUserStore } from '@/stores/user'
import { copyOf } from '@/utils/changedFields'
import { publisher } from '@/utils/codes'
import { createOnce, type Unanswered } from '@/utils/createOnce'
import { keptText } from '@/utils/keptText'
import { ownSociety } from '@/utils/ownSociety'
import { isMadeSince } from '@/utils/serverTime'

/** The activity being written, for the author's own society. What was kept as a draft goes on here. */
export function useActivityComposer() {
  const club = useClubStore()
  const draftKey = `activity_draft_${myId()}`
  /** The newest whose page was closed before anybody knew whether it is out. */
  const lostKey = `activity_lost_${myId()}`
  const activity = reactive<ActivityForm>({ ...newActivity(), ...storage.get<ActivityForm>(draftKey) })
  const isPublished = ref(false)

  const record = (): ActivityForm => ({
    ...toRaw(activity),
    corporationId: club.clubInfo.id ?? '',
    tagIds: activity.tags.map((tag) => tag.id),
    atUserIds: activity.atUsers.map((friend) => friend.friendId),
  })

  const { busy, run } = useBusy()
  const sending = createSending()
  const once = createOnce('activity', findActivities)

  let isClosed = false
  function leaveBehind() {
    // Of one that was found its writer has heard.
    if (once.lost && !once.lost.made) storage.set(lostKey, once.lost)
  }
  /** Written again it would stand there twice, and nobody could delete either. */
  function takeUp(sent: ActivityForm) {
    const left = storage.get<typeof once.lost>(lostKey)
    if (once.lost || left?.sent.title !== sent.title || left.sent.startTime !== sent.startTime) return
    once.lost = left
    storage.remove(lostKey)
  }
  onBeforeUnmount(() => {
    isClosed = true
    if (!busy.value) leaveBehind()
  })

  /** Rejects unless the server has taken it, so that nobody leaves what they wrote for it. */
  async function send(call: (activity: ActivityForm) => Promise<unknown>, failure: string) {
    const sent = await run(async () => {
      try {
        return await sending.run(async () => {
          await ownSociety()
          const sent = copyOf(record())
          await call(sent)
          return sent
        })
      } catch (reason) {
        if (isClosed) {
          leaveBehind()
          // Whoever has left relies on it: the next page goes on with it.
          storage.set(draftKey, copyOf(record()))
        }
        return toastTimeout(reason, failure)
      }
    })
    if (!sent) throw new Error(failure)
    return sent
  }

  async function save() {
    storage.set(draftKey, await send((sent) => sending.send(() => draftActivity(sent)), '保存草稿失败'))
    toast('保存草稿成功')
  }

  /** What is out can't be changed: whoever has corrected it since must hear so, and keeps what they wrote. */
  async function publishOnce(sent: ActivityForm) {
    takeUp(sent)
    const earlier = await once.earlier(sent)
    if (earlier?.isChanged) {
      toast('活动已经发布')
      throw new Error('Published as it was before')
    }
    if (!earlier) once.know((await sending.send(() => once.send(sent, createActivity))).data)
  }

  async function publish() {
    await send(publishOnce, '保存失败')
    storage.remove(draftKey)
    isPublished.value = true
  }

  return { activity, busy, sending, isPublished, save, publish }
}

/** The newest of the user's own with the same title. */
async function findActivities({ sent, since }: Unanswered<ActivityForm>) {
  const { data } = await selectActivity({ page: 1, size: 10, type: publisher.society, ordertype: 0, status: 1 })
  const myName = useUserStore().userInfo?.name
  const title = keptText(sent.title)
  return (data ?? []).filter(
    (row) => row.userName === myName && row.title === title && isMadeSince(row.createTime, since),
  )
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
