/*
 * Keeps a row for each day that a user signed and derives streaks, the month's record and make-up
 * days from these rows. Days are zero-padded text, so belonging to a month is a matter of prefix
 * and earlier or later a matter of string order. The present comes from the town's clock, and
 * `signToday` and `makeUp` refuse before they change anything.
 */
import type { SignUserRecord } from '../../src/api/signUserRecord'
import { twoDigits } from '../../src/utils/dates'
import { Refusal, table, type Town } from '../core'
import { dayOf, readDateTime } from '../core/time'
import { personNamed, type Person } from '../world/people'

interface CheckInRow {
  id: number
  userId: number
  /** "2026-12-23", of the Beijing day. */
  date: string
}

/** A card that makes up for one missed day. */
interface SignCardRow {
  id: number
  userId: number
  taskId: number
  /** The day that it was spent on. */
  usedFor?: string
}

const oneDay = 24 * 3600_000
/**
 * Whole steps of 24 hours land on the neighbouring day because Beijing keeps no summer time.
 */
const daysBefore = (moment: number, days: number) => dayOf(moment - days * oneDay)

/** 林小满 has signed five days in a row, after two that she missed. */
export const checkIns = table<CheckInRow>('checkIns', ({ db, now }) =>
  [1, 2, 3, 4, 5, ...Array.from({ length: 23 }, (_, index) => index + 8)].map((days) => ({
    userId: personNamed(db, '林小满').id,
    date: daysBefore(now, days),
  })),
)

export const signCards = table<SignCardRow>('signCards', ({ db }) => [
  { userId: personNamed(db, '林小满').id, taskId: 1 },
])

export const monthOf = ({ clock }: Pick<Town, 'clock'>) => dayOf(clock.now()).slice(0, 7)

const signedDays = ({ db }: Town, { id }: Person) =>
  new Set(
    db(checkIns)
      .filter(({ userId }) => userId === id)
      .map(({ date }) => date),
  )

/** Days in a row within this month, up to today or, while today is unsigned, to yesterday. */
export function streakOf(town: Town, user: Person) {
  const signed = signedDays(town, user)
  const now = town.clock.now()
  // An unsigned today doesn't break the streak yet: counting then begins with yesterday.
  const first = signed.has(dayOf(now)) ? 0 : 1
  let days = 0
  const isInRow = (date: string) => date.startsWith(monthOf(town)) && signed.has(date)
  // On 4 December, unsigned, with the 1st to the 3rd signed, this counts the 3rd, 2nd and 1st and
  // returns 3. It stops at 30 November even if that day is signed, as the month differs.
  while (isInRow(daysBefore(now, first + days))) days++
  return days
}

export function monthRecord(town: Town, user: Person): SignUserRecord {
  const signed = signedDays(town, user)
  const month = monthOf(town)
  // Day 0 is the last day of the month before. `Date.UTC` counts months from 0 while the text
  // counts from 1, so "2026-12" asks for day 0 after December and gives 31.
  const length = new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5)), 0)).getUTCDate()
  // One mark for each day of the month, those to come included: with only the 1st and 3rd signed,
  // `signDay` begins "10100".
  const marks = Array.from({ length }, (_, index) => signed.has(`${month}-${twoDigits(index + 1)}`))
  return {
    isSign: signed.has(dayOf(town.clock.now())),
    continuousDays: streakOf(town, user),
    signDay: marks.map(Number).join(''),
  }
}

export function signToday(town: Town, user: Person) {
  const date = dayOf(town.clock.now())
  if (signedDays(town, user).has(date)) throw new Refusal('今日已签到')
  town.db(checkIns).add({ userId: user.id, date })
}

export const unusedCards = ({ db }: Pick<Town, 'db'>, { id }: Person) =>
  db(signCards).filter(({ userId, usedFor }) => userId === id && !usedFor)

/**
 * Counts spent cards too, unlike `unusedCards`: a card once given for a task still shows here
 * after its use.
 */
export const hasCardOf = ({ db }: Pick<Town, 'db'>, { id }: Person, taskId: number) =>
  db(signCards).filter((card) => card.userId === id && card.taskId === taskId).length > 0

/** The day and its card go together, or neither does. */
export function makeUp(town: Town, user: Person, signData: unknown) {
  // A date that can't be read falls back to the start of 1970, which the check of the month then
  // refuses.
  const date = dayOf(readDateTime(signData) ?? 0)
  // Today is refused as well, so a card can't be spent on a day that `signToday` still covers.
  if (!date.startsWith(monthOf(town)) || date >= dayOf(town.clock.now())) throw new Refusal('仅支持补签本月漏签的日期')
  if (signedDays(town, user).has(date)) throw new Refusal('该日期已签到')
  const [card] = unusedCards(town, user)
  if (!card) throw new Refusal('补签卡不足')
  // Marks the card as spent, which takes it out of `unusedCards`; the user's other cards stay as
  // they are.
  card.usedFor = date
  town.db(checkIns).add({ userId: user.id, date })
}
