import { placeReview } from '../../src/utils/codes'
import { table, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { belongs, membersFrom, type Member } from './members'
import { foundedPlace, type Founding, type PlaceRow } from './places'

const founded: Founding[] = [
  {
    name: '海边的画室',
    introduction: '一群周末一起画画的人。每月一本小合志，摊位上见。',
    picture: 'goods-27',
    background: 'post-10',
    tags: '画画 原创',
    people: '林小满/海盐芝士/青柠汽水 星野咕咕 云朵贩卖机 雾里看画 阿圆 一颗豆 夜航船 橘子味的风',
  },
  {
    name: '谷子研究所',
    introduction: '晒谷、估价、防坑，研究吧唧如何越买越少（失败中）。',
    picture: 'goods-17',
    background: 'post-40',
    tags: '谷子 痛包',
    question: '你最宝贝的一个谷子是？',
    people: '今天也要吃谷/团长阿柚/糯米团子 蓝莓松饼 七七同学 柠檬不酸',
  },
  {
    name: '快门与假发',
    introduction: 'coser 和摄影互相捡人的地方，约拍前请先看群规。',
    picture: 'goods-15',
    background: 'post-16',
    tags: 'cos 返图',
    people: '小明明/小鹿/白桃乌龙 豆沙面包 山茶花开了',
  },
  {
    name: '纸上造物社',
    introduction: '用纸做一切：面具、翅膀、和人一样高的剑。',
    picture: 'goods-01',
    background: 'post-46',
    tags: '手作',
    people: '阿树',
    checkStatus: placeReview.reviewing,
  },
  {
    name: '失眠电台',
    introduction: '睡不着的人轮流念故事，念到有人睡着为止。',
    picture: 'goods-28',
    background: 'post-37',
    tags: '安利',
    people: '草莓收音机',
    checkStatus: placeReview.refused,
  },
]

const month = 30 * 24 * 3600_000
const day = 24 * 3600_000

/** Who has been taken aside in "海边的画室". */
const muted = ['雾里看画', '橘子味的风']
const black = ['夜航船', '橘子味的风']

export const societies = table<PlaceRow>('societies', ({ db }) => founded.map((one) => foundedPlace(db, one)))

export const societyMembers = table<Member>('societyMembers', ({ db, now }) => {
  const isOneOf = (names: string[], { userId }: Pick<Member, 'userId'>) =>
    names.some((name) => personNamed(db, name).id === userId)
  return founded.flatMap(({ people }, place) =>
    membersFrom(db, place + 1, people, now - (place + 5) * month).map((member) => ({
      ...member,
      mutedUntil: !place && isOneOf(muted, member) ? now + 7 * day : 0,
      isBlack: !place && isOneOf(black, member),
    })),
  )
})

interface ByUser {
  id: number
  societyId: number
  userId: number
}

export const societyFollows = table<ByUser>('societyFollows', () => [])

export const membersOf = (db: Db, societyId: number) =>
  db(societyMembers).filter((row) => row.placeId === societyId && belongs(row))

/** Nobody belongs to two societies. */
export const membershipOf = (db: Db, user: Pick<Person, 'id'> | undefined) =>
  db(societyMembers).filter((row) => row.userId === user?.id && belongs(row))[0]

/** Finds what a user has to do with a society among rows that name both. */
export const ofUser = (societyId: number, user: Person | undefined) => (row: ByUser) =>
  row.societyId === societyId && row.userId === user?.id
