/*
 * Keeps five records for one sign id and derives the day count, the signed state, the month and
 * the sorted stages from them. The four actions share one path through take: call the server, mark
 * and announce a success at once, reload the records concerned, and judge a failed call by what
 * the reload brought. Since the isDone checks read those same records, the reload has to come
 * first.
 */
import { computed } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import {
  getCardCountSignCardRecord,
  getCardSignCardRecord,
  getRequireArticleCountSignCardRecord,
  supplementarySignSignCardRecord,
} from '@/api/signCardRecord'
import { getRecordSignGetRewardRecord } from '@/api/signGetRewardRecord'
import { signSignInCard, type SignInCard } from '@/api/signInCard'
import { signSignInReward, type SignInReward } from '@/api/signInReward'
import { getOneSignUserRecord, signSignUserRecord } from '@/api/signUserRecord'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { monthCells } from './calendar'

interface Step {
  call: () => Promise<unknown>
  done: string
  failed?: string
  /** Shows it before the server is asked again. */
  mark?: () => void
  reload: () => Promise<unknown>
  /**
   * Asked only after a failed call and the reload that follows it, so it must read the records
   * afresh and not a value captured when the step began.
   */
  isDone: () => boolean
}

/** After a lost answer it may be done all the same: whatever came, the page then shows what the server knows. */
async function take({ call, done, failed, mark, reload, isDone }: Step) {
  let failure: unknown
  try {
    await call()
    mark?.()
    toast(done)
  } catch (reason) {
    failure = reason
  }
  // Runs after success and failure alike, and is awaited because isDone would otherwise judge by
  // the data from before the call.
  await reload()
  // A call that went through counts as done even if the reloaded records don't show it.
  if (failure === undefined) return true
  if (isDone()) toast(done)
  else toastTimeout(failure, failed)
  return isDone()
}

/** One day's view of a check-in, and what the user does there. Each step is taken once at a time. */
export function useCheckIn(signId: Id, today: string) {
  const record = useRecord(() => getOneSignUserRecord(signId))
  const cards = useRecord(() => getCardCountSignCardRecord(signId))
  const tasks = useRecord(() => signSignInCard(signId))
  const rewards = useRecord(() => signSignInReward(signId))
  const posts = useRecord(getRequireArticleCountSignCardRecord)
  const parts = [record, cards, tasks, rewards, posts]

  // A continuousDays that is missing or no number counts as 0.
  const days = computed(() => Number(record.data.value?.continuousDays) || 0)
  const isSigned = computed(() => Boolean(record.data.value?.isSign))
  const month = computed(() => monthCells(today, record.data.value?.signDay))
  // Sorts a copy, as sort works in place and would reorder the loaded list; a condition that is no
  // number ranks as 0.
  const stages = computed(() =>
    [...(rewards.data.value ?? [])].sort((a, b) => (Number(a.rewardCondition) || 0) - (Number(b.rewardCondition) || 0)),
  )

  const signing = useBusy()
  const checkIn = () =>
    signing.run(() =>
      take({
        call: () => signSignUserRecord(signId),
        done: '签到成功',
        failed: '签到失败',
        mark: () => record.change({ isSign: true }),
        reload: record.reload,
        isDone: () => isSigned.value,
      }),
    )

  const makeUp = (date: string) =>
    take({
      call: () => supplementarySignSignCardRecord({ signId, signData: `${date} 08:00:00` }),
      done: '补签成功',
      reload: () => Promise.all([record.reload(), cards.reload()]),
      // Compared with ===, so the date must be spelled just as monthCells spells it, or a make-up
      // whose answer was lost is reported as failed.
      isDone: () => month.value.days.some((cell) => cell.date === date && cell.checked),
    })

  const earning = useBusy()
  const earnCard = (task: SignInCard) =>
    earning.run(() =>
      take({
        call: () => getCardSignCardRecord({ signId, signCardId: task.id }),
        done: '领取成功',
        mark: () => void (task.isGet = true),
        reload: () => Promise.all([tasks.reload(), cards.reload()]),
        // Looks in the reloaded list by id, as the object passed in may no longer be part of it; a
        // task that has left the list counts as not earned.
        isDone: () => Boolean(tasks.data.value?.find(({ id }) => sameId(id, task.id))?.isGet),
      }),
    )

  const claiming = useBusy()
  const claim = (reward: SignInReward, addressId: Id) =>
    claiming.run(() =>
      take({
        call: () => getRecordSignGetRewardRecord({ signId, rewardId: reward.id, addressId }),
        done: '领取成功',
        mark: () => void (reward.isGet = true),
        reload: rewards.reload,
        isDone: () => Boolean(stages.value.find(({ id }) => sameId(id, reward.id))?.isGet),
      }),
    )

  return {
    record,
    cards,
    tasks,
    rewards,
    posts,
    days,
    isSigned,
    month,
    stages,
    checkIn,
    isSigning: signing.busy,
    makeUp,
    earnCard,
    isEarning: earning.busy,
    claim,
    isClaiming: claiming.busy,
    reloadAll: () => Promise.all(parts.map(({ reload }) => reload())),
  }
}
