import type { ArticleDraft } from '../../src/api/article'
import { table, type Seed } from '../core/table'
import { dateTime } from '../core/time'
import { topics, type Topic } from './articleTexts'
import { circles } from '../society/circles'
import { nobody, someCrowd, type Crowd } from '../world/crowds'
import { lotteries } from '../world/lotteries'
import { personNamed } from '../world/people'
import { pictureName } from '../world/pictureName'
import { pictureAddress } from '../world/pictures'
import { societies } from '../society/societies'
import { tags } from '../world/tags'

/** A post or a draft. Names of tags, people and places are looked up when it is read. */
export interface ArticleRow extends Omit<
  ArticleDraft,
  'id' | 'files' | 'tags' | 'tagIds' | 'originId' | 'originName' | 'atUsers' | 'atUserIds'
> {
  id: number
  userId: number
  isDraft: boolean
  /** When it comes out, or was last saved as a draft. */
  time: number
  files: string[]
  tagIds: number[]
  originId: number | null
  atUserIds: number[]
  /** Published, and those whom it names have not been told yet. */
  isNews?: boolean
  isTop: boolean
  isQuantity: boolean
  /** Hidden by a moderator. */
  isHidden: boolean
  likes: Crowd
  collects: Crowd
}

type Written = Pick<ArticleRow, 'userId' | 'title' | 'content' | 'time'> & Partial<ArticleRow>

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

const postPicture = (number: number) => pictureAddress(pictureName('post', number))

const article = (written: Written): Omit<ArticleRow, 'id'> => ({
  isDraft: false,
  files: [],
  coverImgUrl: '',
  visibleConfig: 0,
  location: '',
  tagIds: [],
  originType: 0,
  originId: null,
  originRole: 2,
  noCopy: 1,
  noDownload: 1,
  noPrintScreen: 1,
  isOriginal: 1,
  interactConfig: 0,
  status: 0,
  scheduled: 0,
  scheduledPut: '',
  ipAddress: '上海',
  type: 0,
  atUserIds: [],
  isTop: false,
  isQuantity: false,
  isHidden: false,
  likes: nobody(),
  collects: nobody(),
  ...written,
})

const places = ['国家会展中心', '静安公园', '徐汇滨江', '人民广场站', '世博展览馆', '苏州河步道', '新天地', '']

export const articles = table<ArticleRow>('articles', (seed) => [
  ...ownArticles(seed),
  ...topics.flatMap((topic) => articlesOf(seed, topic)),
])

const idByName = (rows: { id: number; name: string }[], name = '') => rows.find((row) => row.name === name)?.id ?? null

const tagIdsOf = ({ db }: Seed, names: string[]) => names.map((name) => idByName(db(tags).all(), name)!)

function articlesOf(seed: Seed, { tags: names, pictures, posts, society, circle }: Topic) {
  const { db, now, random, between, pick } = seed
  const origin = society
    ? { originType: 1, originId: idByName(db(societies).all(), society) }
    : circle && { originType: 2, originId: idByName(db(circles).all(), circle) }
  const lines = posts.trim().split('\n')
  return lines.map((line, place) => {
    const [writer = '', title = '', text = ''] = line.split(' | ')
    const author = personNamed(db, writer)
    // Spread over six weeks, dense towards today, so that every stretch of the feed has something of each topic.
    const age = Math.round(25 * minute + ((place + random()) / lines.length) ** 1.6 * 45 * day)
    const fame = Math.min(1, age / (6 * hour))
    // Each post opens with another picture of its topic, and some show more of them.
    const count = pictures.length && Math.min(pictures.length, pick([1, 1, 1, 2, 3, 4, 6, 9]))
    const files = Array.from({ length: count }, (_, next) =>
      postPicture(pictures[(place + next * 2) % pictures.length]!),
    )
    return article({
      userId: author.id,
      title,
      content: text.replace(/ ?\/ /g, '\n'),
      time: now - age,
      files: [...new Set(files)],
      tagIds: tagIdsOf(seed, names.slice(0, between(1, names.length))),
      location: random() < 0.3 ? pick(places) : '',
      ipAddress: String(author.ipAddress),
      likes: someCrowd(seed, 12_000 * fame),
      collects: someCrowd(seed, 3_000 * fame),
      ...origin,
      ...moderated[title],
    })
  })
}

/** What the moderators of "海边的画室" have thought of its posts. */
const moderated: Record<string, Partial<ArticleRow>> = {
  '本月合志主题投票：夏天的第一口冰': { isTop: true },
  '第一次投稿，被社长夸了颜色！！': { isQuantity: true },
  '我要澄清，我没有咕，我在酝酿': { isHidden: true },
}

/** What 林小满 has written: the posts that her notices speak of, one that is not due, one for herself, and drafts. */
function ownArticles(seed: Seed) {
  const { db, now } = seed
  const own = (written: Omit<Written, 'userId'>) => article({ userId: 1, ...written })
  const tomorrow = Math.floor((now + day) / hour) * hour
  return [
    own({
      title: '上海展返图！今天的光真的太好了',
      content:
        '早上九点进场，抢到了南馆靠窗的位置，光从玻璃顶上下来，怎么拍都像加了柔光。\n\n谢谢每一位来集邮的朋友，也谢谢小明明老师的相机和脚踝。\n\n摊位在 B 区 12，明天还在，来找我换无料呀～ ✨',
      time: now - 4 * hour,
      files: [1, 44, 9].map(postPicture),
      tagIds: tagIdsOf(seed, ['返图', '漫展', 'cos']),
      location: '国家会展中心',
      atUserIds: [5],
      likes: { known: new Set([2, 4, 5, 6, 7, 9, 13, 17]), others: 334 },
      collects: { known: new Set([7, 9]), others: 84 },
    }),
    own({
      title: '新到的立牌开箱',
      content: '等了四十天，盒子压扁了一角，人没事。\n立在阳台上，今天的天空刚好是她的颜色。',
      time: now - 26 * hour,
      files: [2, 28, 6].map(postPicture),
      tagIds: tagIdsOf(seed, ['谷子', '开箱']),
      likes: { known: new Set([3, 6, 15]), others: 4 },
    }),
    own({
      title: '星海第三弹拼团，差 6 位截团',
      content: '柄图第二张最后两枚，均价 18。\n阿柚开团，我负责摇人。截团时间看拼团页，到货方式看团公告。',
      time: now - 5 * day - hour,
      files: [5, 40].map(postPicture),
      tagIds: tagIdsOf(seed, ['拼团', '谷子']),
      atUserIds: [4],
      likes: { known: new Set([3, 4, 19]), others: 57 },
    }),
    own({
      title: '抽三本谷子收纳册，点赞关注就能来',
      content: '自己在用的同款，活页可以加到一百页。\n到时间自动开奖，不用转发，也不用夸我（可以夸）。',
      time: now - 2 * day,
      files: [postPicture(13)],
      tagIds: tagIdsOf(seed, ['抽奖', '谷子']),
      originType: 3,
      originId: idByName(db(lotteries).all(), '谷子收纳册三本'),
      likes: { known: new Set([2, 3, 6, 8, 16]), others: 1204 },
      collects: { known: new Set(), others: 311 },
    }),
    own({
      title: '现场实录：舞台最后一首歌',
      content: '手在抖，但是我录下来了。戴上耳机听。',
      time: now - 7 * day,
      files: ['/app/pictures/video-01.mp4'],
      coverImgUrl: pictureAddress('video-01.webp'),
      tagIds: tagIdsOf(seed, ['漫展', '返图']),
      likes: { known: new Set([5, 7, 11]), others: 2381 },
    }),
    own({
      title: '明天的摊位预告',
      content: '无料二十份，贴纸五十张，还有一只会鞠躬的熊。',
      time: tomorrow,
      scheduled: 1,
      scheduledPut: dateTime(tomorrow),
      files: [postPicture(4)],
    }),
    own({
      title: '今年买谷的账，只给自己看',
      content: '一月 320，二月 0（过年），三月……不写了。',
      time: now - 20 * day,
      visibleConfig: 4,
    }),
    own({ title: '漫展打包清单', content: '充电宝、折叠凳、湿巾、针线包……', time: now - 3 * hour, isDraft: true }),
    own({
      title: '和青柠的合影整理',
      content: '',
      time: now - 3 * day,
      files: [3, 59].map(postPicture),
      isDraft: true,
    }),
  ]
}
