import { reactive, ref, toRaw } from 'vue'
import { createActivity, draftActivity, selectActivity, type ActivityForm } from '@/api/activity'
import { mayBeDone, toastTimeout } from '@/api/reasonText'
import { isMadeSince } from '@/composables/lostPublication'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { storage } from '@/platform/storage'
import { useClubStore } from '@/stores/club'
import { myId, useUserStore } from '@/stores/user'
import { publisher } from '@/utils/codes'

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
    const sent = record()
    const isTaken = await run(() =>
      call(sent).then(
        () => true,
        (reason) => void toastTimeout(reason, failure),
      ),
    )
    if (!isTaken) throw new Error(failure)
    return sent
  }

  async function save() {
    storage.set(draftKey, await send(draftActivity, '保存草稿失败'))
    toast('保存草稿成功')
  }

  /** Sent without an answer: it may be out all the same. */
  let lost: { title: string; since: number } | undefined

  async function isOut({ title, since }: { title: string; since: number }) {
    const { data } = await selectActivity({ page: 1, size: 10, type: publisher.society, ordertype: 0, status: 1 })
    const myName = useUserStore().userInfo?.name
    return (data ?? []).some(
      (row) => row.userName === myName && row.title === title && isMadeSince(row.createTime, since),
    )
  }

  async function publishOnce(sent: ActivityForm) {
    if (lost && (await isOut(lost))) return
    const since = Date.now()
    await createActivity(sent).catch((reason) => {
      if (mayBeDone(reason)) lost = { title: sent.title.trim(), since }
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
