import { computed, ref, shallowRef } from 'vue'
import { selectBoothQueue, type BoothQueue } from '@/api/boothQueue'
import { quietly } from '@/api/quietly'
import { endOf, useDeadline } from '@/composables/useDeadline'
import { usePoll } from '@/composables/usePoll'
import { queueState } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'
import { readMoment } from '@/utils/serverTime'

const { waiting, ordered, paid } = queueState
const size = 10
/** For so long it is somebody's turn to order. */
const turn = 15 * 60_000

const canOrder = ({ status }: BoothQueue) => status === waiting || status === ordered

/** Who stands in a stall's line, followed as long as the page is there, and how long the one whose turn it is still has. */
export function useCurrentQueue(boothId: Id, isShown = () => true) {
  const tickets = shallowRef<BoothQueue[]>([])
  /** What shows while there are no tickets. */
  const loading = ref<'loading' | 'failed' | 'empty'>('loading')

  async function load() {
    const ask = async (statusList: number[]) =>
      (await selectBoothQueue({ boothId, statusList, page: 1, size })).data ?? []

    const first = await ask([waiting, ordered, paid])
    // Ten who have paid and wander about hide the one whose turn it is.
    const isHidden = first.length === size && !first.some(canOrder)
    const next = isHidden ? await quietly(() => ask([waiting, ordered])) : []
    return [...first, ...next.filter(({ id }) => !first.some((ticket) => sameId(ticket.id, id)))]
  }

  const poll = usePoll(async (isLatest) => {
    if (!isShown()) return false
    const line = await load().catch((reason) => {
      if (isLatest() && loading.value === 'loading') loading.value = 'failed'
      throw reason
    })
    if (!isLatest()) return true
    tickets.value = line
    loading.value = 'empty'
    return true
  })

  /** Whoever asks again sees that it is being asked. */
  function start() {
    if (loading.value === 'failed') loading.value = 'loading'
    return poll.start()
  }

  /** Nobody has the turn while the stall is closed: then it has no begin. */
  const holder = computed(() => {
    const next = tickets.value.find(canOrder)
    return next?.orderTime ? next : undefined
  })
  const begin = computed(() => readMoment(holder.value?.orderTime)?.getTime())
  const { text: timeLeft } = useDeadline(() => endOf(begin.value, turn))
  const state = computed(() => (tickets.value.length ? 'ready' : loading.value))

  return { tickets, holder, timeLeft, state, start }
}
