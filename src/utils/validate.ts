import { pages } from '@/pages'
import { myId } from '@/stores/user'
import { cutText } from './cutText'
import { dateText, readDate, type DateValue } from './dates'
import { plainNumber } from './plainSigns'
import { sameId, type Id } from './sameId'

/** Upper limits of goods: yuan, pieces and grams. */
export const maxPrice = 99999.99
export const maxStock = 99999
export const maxWeight = 999.9

/** A 0 stands for nobody. */
export const isCurrentUser = (id: Id | null | undefined) => Boolean(id) && sameId(id, myId())

/** `rights` is an admin's comma-separated list of right codes. */
export const hasAuth = (rights: string | null | undefined, code: Id) =>
  Boolean(rights) && rights!.split(',').includes(String(code))

export const isTabPage = (path: string) => Boolean(pages.get(path)?.tab)

type Count = number | string | null | undefined

/** Members, followers and likes: "1.23万". */
export function formatCountWan(count: Count) {
  const number = Number(count)
  return number >= 10000 ? `${(number / 10000).toFixed(2)}万` : String(count || 0)
}

/** Ranges of prices and quantities, where little room is left: "2千", "3亿". */
export function formatCountShort(count: Count) {
  const number = Number(count)
  if (number >= 100000000) return `${Math.round(number / 100000000)}亿`
  if (number >= 10000) return `${Math.round(number / 10000)}万`
  if (number >= 1000) return `${Math.round(number / 1000)}千`
  return String(count || 0)
}

export function formatDate(value: DateValue) {
  const date = readDate(value)
  return date ? dateText(date) : ''
}

export const formatDateSlash = (value: DateValue) => formatDate(value).replace(/-/g, '/')

const earthRadius = 6378137

/** Metres between two positions, each "longitude,latitude". */
export function getDistanceMeters(a: string, b: string) {
  const [longitudeA = NaN, latitudeA = NaN] = a.split(',').map(toRadians)
  const [longitudeB = NaN, latitudeB = NaN] = b.split(',').map(toRadians)
  const h =
    Math.sin((latitudeA - latitudeB) / 2) ** 2 +
    Math.cos(latitudeA) * Math.cos(latitudeB) * Math.sin((longitudeA - longitudeB) / 2) ** 2
  return Math.round(2 * Math.asin(Math.sqrt(Math.min(h, 1))) * earthRadius)
}

const toRadians = (degrees: string) => (Number(degrees) * Math.PI) / 180

const previewLength = 80

/** One plain line of a rich text, for notices. It is text: never put it back into HTML. */
export function htmlToPreviewText(html: string | null | undefined) {
  const text = (html ?? '')
    .replace(/<img\b[^>]*>/gi, '[图片]')
    .replace(/<br\b[^>]*>|<\/(p|div|li|ul|h[1-6])\s*>/gi, ' ')
    .replace(/<[^>]+>/g, '')
    .replace(/&nbsp;/g, ' ')
    .replace(/&amp;/g, '&')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&#39;/g, "'")
    .replace(/\s+/g, ' ')
    .trim()
  return text.length > previewLength ? `${cutText(text, previewLength)}...` : text
}

/** Keeps the blanks and line breaks between the tags of a rich text as they were typed. */
export const keepRichTextSpaces = (html: string) =>
  html.replace(
    />([^<]+)(?=<)/g,
    (_, text: string) =>
      `>${text
        .replace(/&nbsp;/g, '&#160;')
        .replace(/ {2,}/g, (blanks) => '&#160;'.repeat(blanks.length))
        .replace(/\r\n|\r|\n/g, '<br/>')}`,
  )

type Typed = string | number | null | undefined

/** An amount with two decimals between 0 and the limit; "0.00" for what is none. */
export function formatMoney(value: Typed, max = Infinity) {
  const amount = Number(value)
  return amount >= 0 ? Math.min(amount, max).toFixed(2) : '0.00'
}

/** The whole number at the head of the value, kept within the limits. */
export function clampInt(value: Typed, min: number, max = Infinity) {
  const number = Math.trunc(Number.parseFloat(String(value)))
  return number >= min ? Math.min(number, max) : min
}

/** Cleans a price while it is typed: digits, one point, two decimals. */
export const sanitizeMoneyInput = (text: Typed, max?: number) => sanitizeDecimal(text, 2, max)

/** Cleans a weight while it is typed: digits, one point, one decimal. */
export const sanitizeWeightInput = (text: Typed, max?: number) => sanitizeDecimal(text, 1, max)

function sanitizeDecimal(typed: Typed, decimals: number, max = Infinity) {
  const [whole = '', ...rest] = plainNumber(String(typed ?? ''))
    .replace(',', '.')
    .split('.')
  const fraction = rest.join('')
  // A text that starts with the point is left to the user: the field tidies it when they leave.
  const text = rest.length ? `${whole}.${whole ? fraction.slice(0, decimals) : fraction}` : whole
  return Number(text) > max ? String(max) : text
}
