import { groupConversationKey, privateConversationKey } from '@/utils/chatStorge'
import { createBackend } from './backend'
import { createChance } from '../simulation/chance'
import { createPhone, type SimulatedPhone } from './phone'
import { createTimeline } from '../simulation/timeline'

const texts = ['ok', 'ok', '好', '在吗', '南门见', '几点到？']
const minute = 60_000
const start = Date.UTC(2026, 11, 23, 1)
/** Signs in now and then on the first phone. */
export const guestId = 4

/**
 * Some minutes in the life of three friends in a crowded hall, then a good network again. Everything follows from
 * the seed.
 */
export async function playSchedule(seed: number, settle: () => Promise<unknown>) {
  const chance = createChance(seed)
  const timeline = createTimeline(start)
  const backend = createBackend(timeline, chance)
  const groupId = backend.createGroup(1, [2, 3]).id
  const phones = [1, 2, 3].map((userId) =>
    createPhone({ timeline, chance, backend, userId, clockError: chance.pick([0, 0, 120_000, -120_000]) }),
  )
  const settleAll = async () => {
    await settle()
    for (const phone of phones) phone.flush()
  }

  function act(phone: SimulatedPhone) {
    const peerId = chance.pick([1, 2, 3, guestId].filter((id) => id !== phone.userId))
    const key = chance.pick([privateConversationKey(phone.userId, peerId), groupConversationKey(phone.userId, groupId)])
    const say = () => chance.pick(texts)
    const actions: [weight: number, () => void][] = [
      [30, () => phone.sendPrivate(say(), peerId)],
      [8, () => [1, 2, 3].forEach(() => phone.sendPrivate('ok', peerId))],
      [30, () => phone.sendGroup(say(), groupId)],
      [3, () => Array.from({ length: 25 }).forEach(() => phone.sendGroup(say(), groupId))],
      [3, () => Array.from({ length: 25 }).forEach(() => phone.sendPrivate(say(), peerId))],
      [10, () => phone.drop()],
      [4, () => phone.hangUp()],
      [4, () => phone.expireToken()],
      [10, () => phone.foreground()],
      [5, () => phone.setOnline(false)],
      [12, () => phone.setOnline(true)],
      [5, () => phone.restart()],
      [4, () => phone.signInAs(phone.userId)],
      [6, () => phone === phones[0] && phone.signInAs(guestId)],
      [12, () => phone.openPrivateChat(peerId)],
      [3, () => phone.openSystemChat()],
      [15, () => backend.notify(phone.userId)],
      [3, () => [1, 2, 3].forEach(() => backend.notify(phone.userId))],
      [1, () => phone.clearPrivate(peerId)],
      [1, () => phone.clearGroup(groupId)],
      [2, () => phone.deleteOne(key)],
    ]
    let lot = chance.between(
      1,
      actions.reduce((sum, [weight]) => sum + weight, 0),
    )
    for (const [weight, action] of actions) if ((lot -= weight) <= 0) return action()
  }

  for (let count = chance.between(5, 50); count > 0; count--) {
    act(chance.pick(phones))
    await settleAll()
    await timeline.runUntil(timeline.now() + chance.pick([5, 5, 50, 500, 3000, 20_000]), settleAll)
  }

  backend.weather.isBad = false
  for (const phone of phones) {
    phone.setOnline(true)
    if (phone === phones[0]) phone.signInAs(phone.userId)
  }
  // What the line still hides comes out within the first minutes; the look at the app wakes who was hung up on.
  for (let round = 0; round < 2; round++) {
    await timeline.runUntil(timeline.now() + 2 * minute, settleAll)
    for (const phone of phones) phone.foreground()
    await timeline.runUntil(timeline.now() + 20 * minute, settleAll)
  }
  return { backend, phones, groupId }
}

export type Outcome = Awaited<ReturnType<typeof playSchedule>>
