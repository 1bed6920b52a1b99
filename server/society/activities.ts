import { articleOrigin, publisher } from '../../src/utils/codes'
import { sameId, table, type Seed } from '../core'
import type { ArticleRow } from '../posts/articles'
import { personNamed, townspeople } from '../world/people'
import { pictureAddress } from '../world/pictures'
import { tagNamed } from '../world/tags'
import { societies } from './societies'

export interface ActivityRow {
  id: number
  title: string
  content: string
  files: string[]
  tagIds: number[]
  startTime?: number
  endTime?: number
  location: string
  maxParticipant: number
  atUserIds: number[]
  time: number
  type: number
  userId: number
  societyId?: number
  isDraft: boolean
}

interface Sample {
  by: string
  society?: string
  title: string
  content: string
  picture: string
  tags: string
  location?: string
  /** Days from today on which it begins and ends. */
  days: [first: number, last: number]
  most?: number
}

const samples: Sample[] = [
  {
    by: '林小满',
    society: '海边的画室',
    title: '滨江写生日',
    content: '带水\n带帽子\n颜料我有多的，下雨就改去咖啡馆画杯子',
    picture: 'post-21',
    tags: '画画',
    location: '徐汇滨江',
    days: [14, 14],
    most: 20,
  },
  {
    by: '小熊掌柜',
    title: '冬日同人市集',
    content: '<p>三百个摊位，<b>两天</b>，一张票。</p><p>入场请出示预约码，馆内禁止开架打光灯。</p>',
    picture: 'post-01',
    tags: '漫展 原创',
    location: '国家会展中心',
    days: [9, 10],
    most: 800,
  },
  {
    by: '今天也要吃谷',
    society: '谷子研究所',
    title: '无损换谷会',
    content: '每人最多带三十枚\n只换不卖\n现场有放大镜和手套',
    picture: 'post-40',
    tags: '谷子 扩列',
    location: '静安公园',
    days: [5, 5],
    most: 40,
  },
  {
    by: '小明明',
    society: '快门与假发',
    title: '路灯下的外景练习',
    content: '自带电池\n先问再拍',
    picture: 'post-16',
    tags: 'cos 摄影',
    location: '苏州河步道',
    days: [3, 3],
    most: 16,
  },
  {
    by: '海盐芝士',
    society: '海边的画室',
    title: '线上合志审稿',
    content: '语音进行，画完再说话也可以',
    picture: 'post-31',
    tags: '画画 原创',
    days: [2, 2],
    most: 12,
  },
  {
    by: '团长阿柚',
    society: '谷子研究所',
    title: '拆箱直播夜',
    content: '拆到十二点，困了先睡，谷子不会跑',
    picture: 'post-13',
    tags: '开箱',
    location: '人民广场站',
    days: [6, 6],
    most: 30,
  },
  {
    by: '小鹿',
    society: '快门与假发',
    title: '假发护理小课堂',
    content: '带一顶打结最严重的来',
    picture: 'post-33',
    tags: 'cos 手作',
    location: '新天地',
    days: [11, 11],
    most: 10,
  },
  {
    by: '云朵贩卖机',
    society: '海边的画室',
    title: '贴纸交换散步',
    content: '走三公里，换三十张贴纸',
    picture: 'post-15',
    tags: '手帐',
    location: '世博展览馆',
    days: [20, 20],
    most: 25,
  },
  {
    by: '月见草',
    title: '跨年追番放映会',
    content: '<p>通宵场，备有毛毯和热可可。</p>',
    picture: 'post-37',
    tags: '追番',
    location: '静安公园',
    days: [8, 9],
    most: 60,
  },
  {
    by: '糯米团子',
    society: '谷子研究所',
    title: '痛包装修开放日',
    content: '带包、带谷、带耐心',
    picture: 'post-07',
    tags: '痛包 手作',
    location: '徐汇滨江',
    days: [16, 17],
    most: 18,
  },
  {
    by: '林小满',
    society: '海边的画室',
    title: '秋天的最后一次写生',
    content: '已经结束，照片在社团动态里',
    picture: 'post-10',
    tags: '画画',
    location: '滨江灯塔',
    days: [-30, -30],
    most: 20,
  },
  {
    by: '小明明',
    society: '快门与假发',
    title: '新年第一缕光',
    content: '早上六点集合\n谁迟到谁请豆浆',
    picture: 'post-41',
    tags: '摄影',
    location: '国家会展中心',
    days: [9, 9],
    most: 15,
  },
]

const day = 24 * 3600_000
const ahead = 8 * 3600_000
/** Midnight in the town. */
const startOfDay = (moment: number) => Math.floor((moment + ahead) / day) * day - ahead

export const activities = table<ActivityRow>(
  'activities',
  ({ db, now }: Seed) =>
    samples.map(({ by, society, picture, tags, days: [first, last], most = 0, location = '', ...text }, index) => ({
      ...text,
      location,
      files: [pictureAddress(`${picture}.webp`)],
      tagIds: tags.split(' ').map((name) => tagNamed(db, name).id),
      startTime: startOfDay(now) + first * day,
      endTime: startOfDay(now) + (last + 1) * day - 1000,
      maxParticipant: most,
      atUserIds: [],
      time: now - (index + 1) * 9 * 3600_000 - (last < 0 ? 40 * day : 0),
      type: society ? publisher.society : publisher.official,
      userId: personNamed(db, by).id,
      societyId:
        society &&
        db(societies)
          .all()
          .find(({ name }) => name === society)!.id,
      isDraft: false,
    })) as Omit<ActivityRow, 'id'>[],
)

/** How users come to take part is not settled yet: the town's people just do, in what was there before the users. */
export const activityParticipators = table<{ id: number; activityId: number; userId: number }>(
  'activityParticipators',
  ({ db, between, random }) =>
    db(activities)
      .all()
      .slice(0, samples.length)
      .flatMap(({ id, maxParticipant, userId }, index) => {
        const others = townspeople(db).filter((person) => person.id !== userId)
        const count = index ? Math.min(between(2, 24), maxParticipant) : 14
        const guests = [...others].sort(() => random() - 0.5).slice(0, count)
        return guests.map((guest) => ({ activityId: id, userId: guest.id }))
      }),
)

/** The posts that an activity gathers: those of its society, or all of an official one's kind. */
export const belongsTo = (post: ArticleRow, { societyId, tagIds }: ActivityRow) =>
  societyId
    ? post.originType === articleOrigin.society && sameId(post.originId, societyId)
    : post.originType === articleOrigin.feed && post.tagIds.some((id) => tagIds.includes(id))
