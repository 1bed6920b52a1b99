import { Refusal, table, type Db } from '../core'
import type { Person } from '../world/people'
import { belongs, membersFrom, type Member } from './members'

export interface SocietyRow {
  id: number
  name: string
  introduction: string
  picture: string
  tags: string[]
  /** Put to whoever wants to join; nobody is asked without one. */
  question?: string
}

interface Founding extends Omit<SocietyRow, 'id'> {
  people: string
}

const founded: Founding[] = [
  {
    name: '海边的画室',
    introduction: '一群周末一起画画的人。每月一本小合志，摊位上见。',
    picture: '/app/pictures/post-10.webp',
    tags: ['画画', '原创'],
    people: '林小满/海盐芝士/青柠汽水 星野咕咕 云朵贩卖机 雾里看画 阿圆 一颗豆',
  },
  {
    name: '谷子研究所',
    introduction: '晒谷、估价、防坑，研究吧唧如何越买越少（失败中）。',
    picture: '/app/pictures/post-40.webp',
    tags: ['谷子', '痛包'],
    question: '你最宝贝的一个谷子是？',
    people: '今天也要吃谷/团长阿柚/糯米团子 蓝莓松饼 七七同学 柠檬不酸',
  },
  {
    name: '快门与假发',
    introduction: 'coser 和摄影互相捡人的地方，约拍前请先看群规。',
    picture: '/app/pictures/post-16.webp',
    tags: ['cos', '返图'],
    people: '小明明/小鹿/白桃乌龙 豆沙面包 山茶花开了',
  },
]

const month = 30 * 24 * 3600_000

export const societies = table<SocietyRow>('societies', () => founded.map(({ people: _people, ...society }) => society))

export const societyMembers = table<Member>('societyMembers', ({ db, now }) =>
  founded.flatMap((society, place) => membersFrom(db, place + 1, society.people, now - (place + 5) * month)),
)

interface ByUser {
  id: number
  societyId: number
  userId: number
}

/** Who follows a society, and who waits to be let in. */
export const societyFollows = table<ByUser>('societyFollows', () => [])
export const societyApplications = table<ByUser & { answer: string }>('societyApplications', () => [])

export function findSociety(db: Db, id: unknown) {
  const society = db(societies).find(id)
  if (!society) throw new Refusal('社团不存在')
  return society
}

export const membersOf = (db: Db, societyId: number) =>
  db(societyMembers).filter((row) => row.placeId === societyId && belongs(row))

/** Nobody belongs to two societies. */
export const membershipOf = (db: Db, user: Person | undefined) =>
  db(societyMembers).filter((row) => row.userId === user?.id && belongs(row))[0]

/** Finds what a user has to do with a society among rows that name both. */
export const ofUser = (societyId: number, user: Person | undefined) => (row: ByUser) =>
  row.societyId === societyId && row.userId === user?.id
