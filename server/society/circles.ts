import { table } from '../core/table'
import { membersFrom, type Member } from './members'

export interface CircleRow {
  id: number
  name: string
  introduction: string
  picture: string
  tags: string[]
}

interface Founding extends Omit<CircleRow, 'id'> {
  people: string
  muted?: number
}

/** 林小满 leads the first, is one of many in the second, muted in the third and a stranger to the last. */
const founded: Founding[] = [
  {
    name: '上海同好',
    introduction: '上海和周边的同好，约展、拼车、拼房、捡同担。',
    picture: '/app/pictures/post-09.webp',
    tags: ['漫展', '扩列'],
    people: '林小满/阿树/小明明 青柠汽水 阿圆 木木不困 橘子味的风 小熊掌柜 夜航船 柠檬不酸',
  },
  {
    name: '痛包装修队',
    introduction: '从排版到防水，包里装的是谷，包外装的是爱。',
    picture: '/app/pictures/post-07.webp',
    tags: ['痛包', '手作'],
    people: '糯米团子/今天也要吃谷/林小满 七七同学 蓝莓松饼 月见草 草莓收音机',
  },
  {
    name: '无剧透追番组',
    introduction: '更新 48 小时内请打码。违者先禁言再投喂奶茶。',
    picture: '/app/pictures/post-20.webp',
    tags: ['追番', '安利'],
    people: '木木不困/夜航船/林小满 阿澈 草莓收音机 机械猫修理铺 月见草',
    muted: 1,
  },
  {
    name: '手办涂装间',
    introduction: '喷笔、旧化、改件，翻车也欢迎晒。',
    picture: '/app/pictures/post-43.webp',
    tags: ['手办', '手作'],
    people: '南瓜不是瓜/机械猫修理铺/小熊掌柜 阿树 雾里看画',
  },
]

const day = 24 * 3600_000

export const circles = table<CircleRow>('circles', () =>
  founded.map(({ people: _people, muted: _muted, ...circle }) => circle),
)

export const circleMembers = table<Member>('circleMembers', ({ db, now }) =>
  founded.flatMap(({ people, muted }, place) =>
    membersFrom(db, place + 1, people, now - (place + 3) * 40 * day).map((member) => ({
      ...member,
      mutedUntil: member.userId === muted ? now + 3 * day : 0,
    })),
  ),
)
