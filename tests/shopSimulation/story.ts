import { addAddress, addresses, addressesOf } from '../../server/account/addresses'
import type { Db } from '../../server/core'
import { personNamed } from '../../server/world/people'
import { createChance } from '../simulation/chance'
import { createTimeline } from '../simulation/timeline'
import { createShop } from './shop'

export const second = 1000
export const minute = 60 * second

type Settle = () => Promise<unknown>

/** A shop, its people and a bad network, for one course of events. All of it follows from the seed. */
export function createStory(seed: number, settle: Settle) {
  const chance = createChance(seed)
  const timeline = createTimeline(0)
  const shop = createShop(timeline, chance)

  /** Mostly a row where the step makes sense; now and then any, as a list that is behind the times offers it. */
  const mostly = <Row>(rows: Row[], makesSense: (row: Row) => boolean) => {
    const fitting = rows.filter(makesSense)
    return chance.pick(fitting.length && chance.happens(0.9) ? fitting : rows)
  }

  /** Lets everybody act at once and in any order. Answers the first thing that nobody could explain to them. */
  async function play(actions: (() => Promise<unknown>)[], faults: () => string[]) {
    const crashes: string[] = []
    for (let steps = chance.between(40, 120); steps > 0; steps--) {
      chance
        .pick(actions)()
        .catch(({ message }: Error) => {
          if (message === '服务器内部错误' || !/^[「一-鿿]/.test(message)) crashes.push(message)
        })
      await settle()
      await timeline.runUntil(timeline.now() + chance.pick([0, 50, 500, 3 * second, 20 * second]), settle)
      const found = [...crashes, ...faults()]
      if (found.length) return found
    }
    return []
  }

  return { ...shop, chance, timeline, mostly, play }
}

/** People to whom something can be sent. */
export function receivers(db: Db, names: string[]) {
  const people = names.map((name) => personNamed(db, name))
  const { id: _id, userId: _userId, ...address } = db(addresses).all()[0]!
  for (const person of people) if (!addressesOf(db, person).length) addAddress(db, person, address)
  return people
}

/** Watches over a stock: what leaves it was sold, and comes back when it wasn't. */
export function watchStock(goods: { name: string; residue: number; sold: number }[]) {
  const before = new Map(goods.map((row) => [row, row.residue + row.sold]))
  return () =>
    goods
      .filter((row) => row.residue < 0 || row.residue + row.sold !== before.get(row))
      .map(({ name, residue, sold }) => `${name}: ${residue} left and ${sold} sold`)
}

/** Names the rules that something breaks. */
export const broken = (what: string, rules: Record<string, unknown>) =>
  Object.entries(rules).flatMap(([fault, isBroken]) => (isBroken ? [`${what} ${fault}`] : []))
