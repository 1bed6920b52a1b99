import { encodeText } from '../encodeText'

/** The app adds its pages here, one key a path. */
export interface PageRegistry {}

/** "/pages/home/index". */
export type PagePath = Extract<keyof PageRegistry, string>

/** A path with or without a query of its own. */
export type PageAddress = PagePath | `${PagePath}?${string}`

/** What a page is opened with. Records travel as JSON text; missing values are left out. */
export type PageQuery = Record<string, unknown>

/** "/pages/a/b?x=1" from a path (with or without a query of its own) and the values to add, encoded here and nowhere else. */
export function pageAddress(path: PageAddress, query: PageQuery = {}): PageAddress {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeText(key)}=${encodeText(asText(value))}`)
  if (!pairs.length) return path
  return `${path}${path.includes('?') ? '&' : '?'}${pairs.join('&')}` as PageAddress
}

export const pagePath = (address: string) => {
  const path = address.replace(/[?#].*$/, '')
  return path.startsWith('/') || !path ? path : `/${path}`
}

/** The one place where query values are decoded. A value that can't be decoded arrives as it is. */
export function pageQuery(address: string): Record<string, string> {
  const text = address.split('?').slice(1).join('?')
  const query: Record<string, string> = {}
  for (const pair of text.split('&')) {
    if (!pair) continue
    const at = pair.indexOf('=')
    const [key, value] = at < 0 ? [pair, ''] : [pair.slice(0, at), pair.slice(at + 1)]
    query[decode(key)] = decode(value)
  }
  return query
}

const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
