import type { Tag } from '../../src/api/tag'
import { table, type Db } from '../core/table'
import { named } from './named'

export interface TagRow {
  id: number
  name: string
  /** Offered to everybody, and in the ranking. */
  isDefault: boolean
  /** Posts outside this town that carry it. */
  others: number
}

const offered =
  '谷子 漫展 cos 痛包 画画 返图 扩列 拼团 开箱 手办 追番 汉服 手作 原创 安利 攻略 摄影 手帐 探店 抽奖'.split(' ')

export const tags = table<TagRow>(
  'tags',
  ({ between }) =>
    offered.map((name, place) => ({
      name,
      isDefault: true,
      others: Math.floor(98_000 / (place + 1)) + between(0, 700),
    })),
  { always: true },
)

export const tagNamed = named(tags, ({ name }) => name)

/** What is searched for, and what is looked through: capitals don't count, nor does the width of "#". */
export const searchable = (words: string) => words.toLowerCase().replaceAll('＃', '#')

/** Tags as records carry them. */
export const tagsOf = (db: Db, ids: number[]): Tag[] =>
  ids.flatMap((id) => {
    const tag = db(tags).find(id)
    return tag ? [{ id, name: tag.name }] : []
  })
