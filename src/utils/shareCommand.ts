import { config } from '@/config'
import { writeClipboard } from '@/platform/clipboard'
import { toast } from '@/platform/messages'
import { base64Url } from './base64Url'

/** A page of the app and what kind of thing it shows. */
export interface SharedPage {
  type: string
  /** Begins "/pages/" and holds the query. */
  url: string
}

interface Payload extends SharedPage {
  v: number
  t: number
  exp?: number
  nonce: string
}

const formatVersion = 1
const lifetime = 24 * 60 * 60 * 1000
const decorations = ['※', '✦', '♢', '⟡', '￥', '₴', '€', 'Ψ', '♬']
const isPagePath = (url: string) => url.startsWith('/pages/')

/** Wraps a page in a text that people can paste anywhere; the app opens it when it finds the text on the clipboard. */
export function buildShareCommand(page: SharedPage) {
  if (!page?.type || !page.url) throw new Error('缺少 type 或 url')
  if (!isPagePath(page.url)) throw new Error('url 必须是 App 内部页面路径')
  const now = Date.now()
  const token = encode({
    v: formatVersion,
    type: page.type,
    url: page.url,
    t: now,
    exp: now + lifetime,
    nonce: Math.random().toString(36).slice(2),
  })
  const { name } = config.appInfo
  return `【${name}】复制这段文字，打开${name}App查看内容 ${decoration()}₴PL${token}₴${decoration()}`
}

export async function copyShareCommand(page: SharedPage) {
  const text = buildShareCommand(page)
  try {
    await writeClipboard(text)
  } catch (reason) {
    toast('复制失败')
    throw reason
  }
  toast('分享口令已复制')
  return text
}

/** The page that a text carries, also amid other words; nothing when there is none or its day is over. */
export function parseShareCommand(text: unknown) {
  if (typeof text !== 'string') return undefined
  const token = /₴PL([\w-]+)₴/.exec(text)?.[1]
  if (!token) return undefined
  try {
    const { v, type, url, t, exp } = decode(token)
    if (!url || !type || v !== formatVersion || Date.now() > (exp ?? Infinity) || !isPagePath(url)) return undefined
    return { type, url, time: t, token }
  } catch (error) {
    console.error('分享口令解析失败：', error)
    return undefined
  }
}

const decoration = () =>
  Array.from({ length: 4 }, () => decorations[Math.floor(Math.random() * decorations.length)]).join('')

/** Hides the payload from the eye, not from an attacker: whoever opens a command must not trust it. */
function scramble(bytes: Uint8Array) {
  const key = new TextEncoder().encode(config.shareCommandKey)
  return bytes.map((byte, index) => byte ^ key[index % key.length]!)
}

const encode = (payload: Payload) => base64Url(scramble(new TextEncoder().encode(JSON.stringify(payload))))

function decode(token: string): Payload {
  const binary = atob(token.replace(/-/g, '+').replace(/_/g, '/'))
  const bytes = scramble(Uint8Array.from(binary, (letter) => letter.charCodeAt(0)))
  return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
}
