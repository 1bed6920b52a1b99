/*
 * Searches the server's comments for one whose sending got no answer. A row has to match in
 * writer, words, files and time.
 */
import { selectArticleInteract, type NewComment } from '@/api/articleInteract'
import { myId } from '@/stores/user'
import type { Unanswered } from '@/utils/createOnce'
import { namesOf } from '@/utils/fileAddress'
import { keptText } from '@/utils/keptText'
import { sameId } from '@/utils/sameId'
import { clockError, isMadeSince } from '@/utils/serverTime'

const units: Record<string, number> = { 分钟: 60_000, 小时: 3600_000 }

/** Comments bear their time as people say it: "刚刚", "5分钟前". */
function isSaidSince(createTime: string, since: number) {
  // No match leaves count and unit undefined; apart from "刚刚", such a text is then compared by
  // isMadeSince.
  const [, count, unit] = /^(\d+)(分钟|小时)前$/.exec(createTime) ?? []
  if (!unit && createTime !== '刚刚') return isMadeSince(createTime, since)
  // "5分钟前" counts back 5 × 60000 ms from now, "刚刚" nothing. clockError moves the limit earlier.
  return Date.now() - (unit ? Number(count) * units[unit]! : 0) >= since - clockError
}

/**
 * Tags go first, so a mention's link compares by its text alone.
 */
const wordsOf = (content: string) => keptText(content.replace(/<[^>]*>/g, ''))

/** The writer's own comments in the same place that read like the one without an answer. */
export async function findComments({ sent, since }: Unanswered<NewComment>) {
  const { articleId, parentId, content, interactFiles } = sent
  // Only a reply is asked for by its parent, with up to 1000 rows.
  const { data } = await selectArticleInteract({ articleId, ...(parentId && { parentId, page: 1, size: 1000 }) })
  return (data ?? []).filter(
    (row) =>
      sameId(row.userId, myId()) &&
      wordsOf(row.content) === wordsOf(content) &&
      namesOf(row.interactFiles) === namesOf(interactFiles) &&
      isSaidSince(row.createTime, since),
  )
}
