import type { UserInfo } from '../../src/stores/session'
import type { Town } from '../core/backend'
import { table, type Db } from '../core/table'
import { pictureName } from './pictureName'

/** A person as the app may see them. Passwords stand apart, so that no answer can carry one. */
export interface Person extends UserInfo {
  id: number
  name: string
  phone: string
  profilePictureUrl: string
  /** 1 to 10, once somebody has led a group-buy. */
  leaderLevel?: number
}

/** A town with somebody in it who wants something. */
export interface Caller extends Town {
  user: Person
}

// Name, gender (0 male, 1 female), birthday, introduction.
const profiles: [string, number, string, string][] = [
  ['林小满', 1, '2002-05-21', '谷子收纳学研究生｜每周六在徐汇线下面交｜约稿请私信'],
  ['青柠汽水', 1, '2003-07-02', '画画的，主要画海边和汽水。稿子开放中'],
  ['今天也要吃谷', 1, '2001-11-30', '吃谷人的一天从拆快递开始'],
  ['团长阿柚', 1, '1999-03-14', '开团三年零跑路｜柄图随缘｜晚上八点回消息'],
  ['小明明', 0, '2000-01-09', '摄影｜场照免费，正片约拍看置顶'],
  ['阿圆', 1, '2004-09-15', '圆滚滚的都喜欢'],
  ['小鹿', 1, '2002-12-24', '森系 cos，偶尔手作'],
  ['木木不困', 0, '2001-04-18', '通宵补番选手，现在有点困'],
  ['山茶花开了', 1, '1998-02-08', '汉元素与古风本收藏，慢慢看慢慢回'],
  ['蓝莓松饼', 1, '2003-10-05', '甜品和徽章各占一半书架'],
  ['阿澈', 0, '1999-08-27', '声优厨，周末跑线下活动'],
  ['星野咕咕', 1, '2009-06-16', '咕咕咕，稿子在画了'],
  ['云朵贩卖机', 1, '2000-05-04', '原创贴纸工作室，每月上新'],
  ['南瓜不是瓜', 0, '1997-10-31', '手办涂装五年，接受点单'],
  ['柠檬不酸', 1, '2004-03-22', '高三刚毕业，终于可以去漫展了！'],
  ['七七同学', 1, '2003-07-07', '交换无料请带好本子'],
  ['白桃乌龙', 1, '2001-06-01', '汉服与 JK 混着穿'],
  ['夜航船', 0, '1996-11-12', '写同人也写影评，长文慎入'],
  ['糯米团子', 1, '2002-02-17', '痛包装修工'],
  ['机械猫修理铺', 0, '1998-09-09', '拼装模型、改件、3D 打印'],
  ['海盐芝士', 1, '2000-08-13', '社团「海边的画室」成员'],
  ['橘子味的风', 1, '2003-04-29', '骑车去看展的人'],
  ['一颗豆', 0, '2005-01-25', '新人，请多关照'],
  ['雾里看画', 1, '1999-12-03', '画集收藏 200+，欢迎借阅'],
  ['小熊掌柜', 0, '1995-07-19', '漫展摊位常驻，认准小熊招牌'],
  ['月见草', 1, '2001-09-21', '赏月、看番、做手帐'],
  ['豆沙面包', 1, '2002-10-10', '小裙子和面包都要松软的'],
  ['阿树', 0, '2000-03-12', '搭棚子、搬箱子、做志愿者'],
  ['草莓收音机', 1, '2003-01-31', '广播剧爱好者，推荐请留言'],
  ['纸飞机', 1, '2004-05-11', '刚用微信登录，还没绑手机'],
]

/** The one who signed in through WeChat and has no phone number yet. */
const withoutPhone = '纸飞机'

/** Those who never had their name checked. */
const unchecked = '柠檬不酸 夜航船 橘子味的风 一颗豆 豆沙面包 阿树 草莓收音机 纸飞机'.split(' ')
/** The one whose photos are being looked at. */
const underReview = '白桃乌龙'
const minor = '星野咕咕'
const withoutInviteCode = '柠檬不酸'

const leaderLevels: Record<string, number | undefined> = {
  团长阿柚: 9,
  小熊掌柜: 7,
  云朵贩卖机: 6,
  蓝莓松饼: 5,
  雾里看画: 5,
  今天也要吃谷: 4,
  糯米团子: 4,
  七七同学: 3,
  青柠汽水: 3,
  南瓜不是瓜: 2,
  林小满: 2,
  山茶花开了: 2,
  月见草: 1,
  星野咕咕: 1,
}

const certificateOf = (name: string) => {
  if (unchecked.includes(name)) return { certifyStatus: 0, isRealName: false }
  if (name === underReview) return { certifyStatus: 1, isRealName: true }
  return { certifyStatus: 2, isRealName: true, adult: name !== minor }
}

/** Pictures that bear no words, and show something also as a strip. */
const landscapes = [25, 37, 50, 4, 17]

const cities = ['上海', '上海', '杭州', '上海', '广州', '成都', '北京', '南京']

export const people = table<Person>(
  'people',
  ({ between }) =>
    profiles.map(([name, gender, birthday, personDescribe], index) => ({
      name,
      gender,
      birthday,
      personDescribe,
      phone: name === withoutPhone ? '' : String(13800138000 + index),
      profilePictureUrl: `/app/pictures/${pictureName('avatar', index + 1)}`,
      backgroundPictureUrl: `/app/pictures/${pictureName('post', landscapes[index % landscapes.length]!)}`,
      ipAddress: cities[index % cities.length],
      myInviteCode: name === withoutInviteCode ? '' : `PELLU${between(1000, 9999)}`,
      leaderLevel: leaderLevels[name],
      ...certificateOf(name),
    })),
  { always: true },
)

/** Whoever was here from the start: samples that are made later must give a newcomer no friends, words or points. */
export const townspeople = (db: Db): Person[] =>
  db(people)
    .all()
    .filter(({ id }) => id <= profiles.length)

/** By the name that the town knows them by, whatever they call themselves meanwhile: samples are made when first needed. */
export function personNamed(db: Db, name: string): Person {
  const person = db(people).find(profiles.findIndex(([known]) => known === name) + 1)
  if (!person) throw new Error(`Nobody in the town is called "${name}"`)
  return person
}
