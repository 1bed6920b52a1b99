import { twoDigits } from '@/utils/dates'
import { serverTimeText } from '@/utils/serverTime'

/** Prizes are drawn on the hour, and the server's clock says which: all days and hours here are Beijing's. */
const hour = 3600_000
const longestWait = 30 * 24 * hour

/** From the next full hour up to 30 days ahead, in epoch milliseconds. */
const drawWindow = (now: number) => ({
  earliest: (Math.floor(now / hour) + 1) * hour,
  latest: Math.floor((now + longestWait) / hour) * hour,
})

export function isDrawable(moment: number | undefined, now = Date.now()) {
  const { earliest, latest } = drawWindow(now)
  return moment !== undefined && moment >= earliest && moment <= latest
}

const partsOf = (moment: number) => serverTimeText(moment).split(/\D/).map(Number) as [number, number, number, number]

/** "3月5日". */
function dayText(moment: number) {
  const [, month, day] = partsOf(moment)
  return `${month}月${day}日`
}

/** "09时". */
export const hourText = (moment: number) => `${twoDigits(partsOf(moment)[3])}时`

/** "3月5日 09:00". */
export const shortDrawTime = (moment: number) => `${dayText(moment)} ${twoDigits(partsOf(moment)[3])}:00`

/** "2026年3月5日 09:00". */
export const fullDrawTime = (moment: number) => `${partsOf(moment)[0]}年${shortDrawTime(moment)}`

export interface DrawDay {
  label: string
  /** The full hours of the day at which prizes may be drawn. */
  moments: number[]
}

/** What there is to choose from. */
export function drawDays(now = Date.now()): DrawDay[] {
  const { earliest, latest } = drawWindow(now)
  const days = new Map<string, DrawDay>()
  const named = new Map([dayText(now), dayText(now + 24 * hour)].map((day, index) => [day, ['今天', '明天'][index]]))
  for (let moment = earliest; moment <= latest; moment += hour) {
    const day = dayText(moment)
    if (!days.has(day)) days.set(day, { label: [named.get(day), day].filter(Boolean).join(' '), moments: [] })
    days.get(day)!.moments.push(moment)
  }
  return [...days.values()]
}
