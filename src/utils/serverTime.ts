import { readDate } from './dates'

/**
 * The server lives by Beijing time, wherever the phone is: its time texts are read and written here. Deadlines, draws
 * and opening times show that time too; only what people say to each other bears the phone's own.
 */
const ahead = 8 * 3600_000

/** "2026-05-01 10:00:00", with slashes, without seconds or time, with a fraction. */
const serverText = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[ T](\d\d?):(\d\d?)(?::(\d\d?)(?:\.\d+)?)?)?$/

/** Numbers below this are seconds. */
const firstMilliseconds = 1e12

/** The moment of a time field: seconds, milliseconds, either in a text, or a time text; 0 stands for none. */
export function readMoment(value: unknown) {
  const number = Number(value)
  if (number) return readDate(number < firstMilliseconds ? number * 1000 : number)
  if (typeof value !== 'string' || number === 0) return undefined
  const [, year = 0, month = 0, ...rest] = serverText.exec(value.trim())?.map(Number) ?? []
  if (!year) return readDate(value)
  const [day, hour, minute, second] = rest.map((part) => part || 0)
  return new Date(Date.UTC(year, month - 1, day, hour, minute, second) - ahead)
}

/** "2026-12-23 09:41:05"; its first ten letters are the day. */
export const serverTimeText = (moment: number) => new Date(moment + ahead).toISOString().slice(0, 19).replace('T', ' ')

const serverOffset = -ahead / 60_000

/** Follows the title of a picker on phones whose clock shows another time than the picker. */
export const serverTimeHint = () => (new Date().getTimezoneOffset() === serverOffset ? '' : '（北京时间）')

/** By so much phones and the server differ at most, ms. */
export const clockError = 10 * 60_000

/** Whether something bears a time after the moment at which a phone sent it. */
export const isMadeSince = (createTime: string, since: number) =>
  (readMoment(createTime)?.getTime() ?? 0) >= since - clockError
