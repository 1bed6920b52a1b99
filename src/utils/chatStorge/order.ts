import { isHiddenChatRecord, type ChatMessage } from './message'

/** Puts a message where its time belongs, moving from `start`; among equal times it stays on the side it came from. */
export function placeByTime(messages: ChatMessage[], message: ChatMessage, start = messages.length) {
  let position = start
  while (position > 0 && messages[position - 1]!.timestamp > message.timestamp) position--
  while (position < messages.length && messages[position]!.timestamp < message.timestamp) position++
  messages.splice(position, 0, message)
}

/** Where this very record stands in a list that is ordered by time. */
export function positionOf(messages: ChatMessage[], message: ChatMessage) {
  let low = 0
  let high = messages.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (messages[middle]!.timestamp < message.timestamp) low = middle + 1
    else high = middle
  }
  const position = messages.indexOf(message, low)
  // A list that an earlier version left out of order is searched whole.
  return position < 0 ? messages.indexOf(message) : position
}

/** By the server's clock: my own messages may carry this phone's, which can be minutes off. 0 when there is none. */
export function lastTimeFromOthers(messages: readonly ChatMessage[], myId: string) {
  let at = messages.length - 1
  while (at >= 0 && messages[at]!.fromUserId === myId && !isHiddenChatRecord(messages[at]!)) at--
  return messages[at]?.timestamp ?? 0
}
