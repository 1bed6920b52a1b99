import { isRecord, parseMessageContent } from './message'

/** By a system message's origin. */
export const systemOriginLabels: Record<string, string> = {
  0: '【拼团】',
  1: '【摊位】',
  2: '【社团/圈子】',
  3: '【抽奖】',
  7: '【店铺】',
}

const fallback = '系统通知'
const isPresent = (value: unknown) => value !== undefined && value !== null
const asText = (value: unknown) => (typeof value === 'string' ? value : (JSON.stringify(value) ?? ''))

/** The sentence that a system message shows, from whichever field its sender filled. */
export function systemMessageText(record: unknown): string {
  if (typeof record === 'string') return record.trim() || fallback
  if (!isRecord(record)) return fallback
  const { content, message, msg, body, text, data } = record

  // Origin 0 is a real one, so only a missing or blank origin counts as none.
  const origin = isPresent(record.messageOrigin) ? String(record.messageOrigin).trim() : ''
  if (origin) {
    const label = systemOriginLabels[origin] ?? ''
    const said = isPresent(content) ? asText(content).trim() : ''
    return said && said !== label ? `${label} ${said}` : label
  }
  if (typeof content === 'string') {
    const said = parseMessageContent(content).content
    if (said) return asText(said)
  } else if (isPresent(content)) return asText(content)
  if (typeof message === 'string') return message
  if (msg || body) return asText(msg || body)
  if (isPresent(text)) return asText(text)
  return (isPresent(data) && asText(data)) || fallback
}
