import { table, type Db, type Seed } from '../core/table'
import { articles, type ArticleRow } from './articles'
import { conversations, givenThreads, remarks } from './commentTexts'
import { sizeOf, someCrowd, type Crowd } from '../world/crowds'
import { memberOf, standsInPlace } from '../society/placeMembers'
import { personNamed, townspeople } from '../world/people'
import { pictureAddress } from '../world/pictures'
import { tags } from '../world/tags'

export interface CommentRow {
  id: number
  articleId: number
  userId: number
  /** The root that it answers; none for a root. */
  parentId: number | null
  /** Whom it answers. */
  replyUser: number | null
  /** HTML with mention links. */
  content: string
  files: string[]
  time: number
  likes: Crowd
  isHidden: boolean
}

interface Line {
  userId: number
  text: string
  time: number
}

const minute = 60_000
/** The first word under this post went too far. */
const quarrel = '速写接龙第六棒，题目是“手”'

const linesOf = (text = '') => text.trim().split('\n')

export const comments = table<CommentRow>('comments', (seed) => {
  let lastId = 0
  const fileThread = (post: ArticleRow, lines: Line[], thread: number) => {
    const rootId = lastId + 1
    return lines.map(({ userId, text, time }, place) => ({
      id: ++lastId,
      articleId: post.id,
      userId,
      parentId: place ? rootId : null,
      replyUser: lines[place - 1]?.userId ?? null,
      content: `<p>${withMentions(seed, text)}</p>`,
      files: !place && seed.random() < 0.05 ? [pictureAddress(`goods-${seed.between(10, 16)}.webp`)] : [],
      time,
      likes: someCrowd(seed, sizeOf(post.likes) / 4),
      isHidden: !thread && !place && post.title === quarrel,
    }))
  }
  return seed
    .db(articles)
    .filter(({ isDraft, time, visibleConfig }) => !isDraft && time < seed.now && !visibleConfig)
    .flatMap((post) => threadsUnder(seed, post).flatMap((lines, thread) => fileThread(post, lines, thread)))
    .sort((a, b) => a.time - b.time)
})

function threadsUnder(seed: Seed, post: ArticleRow) {
  const { db, now, random, between, pick } = seed
  const everybody = townspeople(db)
  const writers = everybody.filter(({ id }) => id !== post.userId && isAtHome(seed, post, id))
  const topics = post.tagIds.map((id) => conversations[db(tags).find(id)!.name])
  const pool = [...linesOf(topics.find(Boolean)), ...linesOf(remarks)]
  const likes = sizeOf(post.likes)
  const count = between(0, 3) + (likes > 30 ? between(1, 3) : 0) + (likes > 800 ? between(1, 5) : 0)
  const threads = Array.from({ length: count }, () => {
    const [text = ''] = pool.splice(between(0, pool.length - 1), 1)
    const writer = pick(writers)
    const start = post.time + random() ** 2 * (now - post.time)
    const pause = between(1, 40) * minute
    return text.split(' > ').map((line, place) => ({
      userId: place % 2 ? post.userId : writer.id,
      text: line,
      time: Math.min(now, start + place * pause),
    }))
  })
  const given = givenThreads[post.title]
  return given ? [...threads, givenThread(db, given, Math.max(post.time, now - 40 * minute))] : threads
}

/** In a society or a circle its members talk among themselves. */
const isAtHome = (seed: Seed, post: ArticleRow, userId: number) =>
  !standsInPlace(post) || Boolean(memberOf(seed, post, userId))

const givenThread = (db: Db, thread: string, start: number): Line[] =>
  linesOf(thread).map((line, place) => {
    const [name = '', ...text] = line.split(' ')
    return { userId: personNamed(db, name).id, text: text.join(' '), time: start + place * 2 * minute }
  })

/** Written as the app's own composer sends them. */
function withMentions({ db, pick }: Seed, text: string) {
  const everybody = townspeople(db)
  return text
    .replace('@@', () => `@${pick(everybody).name}`)
    .replace(/@(\S+)/, (mention, name) => {
      const id = everybody.find((person) => person.name === name)?.id
      return id ? `<a href="${id}" data-user-id="${id}">${mention}</a>` : mention
    })
}
