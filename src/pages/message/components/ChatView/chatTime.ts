import { formatChatDateTime, type ChatMessage } from '@/utils/chatStorge'

const pause = 5 * 60_000

/** "12-23 09:41", with the year in front when it is another one. */
export function formatChatTime(milliseconds: number) {
  const time = formatChatDateTime(milliseconds || Date.now())
  return time.slice(time.startsWith(`${new Date().getFullYear()}-`) ? 5 : 0, 16)
}

/** The time to write above a message: above the first one and after a pause in the talk. */
export const timeAbove = (message: ChatMessage, previous: ChatMessage | undefined) =>
  previous && message.timestamp - previous.timestamp <= pause ? '' : formatChatTime(message.timestamp)
