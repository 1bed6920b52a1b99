import { table } from '../core/table'
import { personNamed } from '../world/people'
import { membersFrom, type Member } from './members'
import { foundedPlace, type Founding, type PlaceRow } from './places'

/** 林小满 leads the first, is one of many in the second, muted in the third and a stranger to the last. */
const founded: Founding[] = [
  {
    name: '上海同好',
    introduction: '上海和周边的同好，约展、拼车、拼房、捡同担。',
    picture: 'goods-08',
    background: 'post-09',
    tags: '漫展 扩列',
    people:
      '林小满/阿树/小明明 青柠汽水 阿圆 木木不困 橘子味的风 小熊掌柜 夜航船 柠檬不酸 团长阿柚 小鹿 山茶花开了 蓝莓松饼 星野咕咕 云朵贩卖机 七七同学 白桃乌龙 糯米团子 海盐芝士 一颗豆 雾里看画 月见草 豆沙面包',
  },
  {
    name: '痛包装修队',
    introduction: '从排版到防水，包里装的是谷，包外装的是爱。',
    picture: 'goods-35',
    background: 'post-07',
    tags: '谷子 痛包 手作',
    people: '糯米团子/今天也要吃谷/林小满 七七同学 蓝莓松饼 月见草 草莓收音机',
  },
  {
    name: '无剧透追番组',
    introduction: '更新 48 小时内请打码。违者先禁言再投喂奶茶。',
    picture: 'goods-20',
    background: 'post-20',
    tags: '追番 安利',
    people: '木木不困/夜航船/林小满 阿澈 草莓收音机 机械猫修理铺 月见草',
  },
  {
    name: '手办涂装间',
    introduction: '喷笔、旧化、改件，翻车也欢迎晒。',
    picture: 'goods-23',
    background: 'post-43',
    tags: '手办 手作',
    people: '南瓜不是瓜/机械猫修理铺/小熊掌柜 阿树 雾里看画',
  },
]
const strict = 3

const day = 24 * 3600_000

export const circles = table<PlaceRow>('circles', ({ db }) => founded.map((one) => foundedPlace(db, one)))

export const circleMembers = table<Member>('circleMembers', ({ db, now }) =>
  founded.flatMap(({ people }, place) =>
    membersFrom(db, place + 1, people, now - (place + 3) * 40 * day).map((member) => ({
      ...member,
      mutedUntil: place + 1 === strict && member.userId === personNamed(db, '林小满').id ? now + 3 * day : 0,
      muteType: 1,
    })),
  ),
)
