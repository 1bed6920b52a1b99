import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

interface Notice extends Partial<SystemMessageRecord> {
  messageOrigin: number
  ago: number
  isRead?: boolean
  from?: string
}

/** `fillTown` links those about orders. */
export const sampleNotices: Notice[] = [
  { messageOrigin: 2, title: 'C8', content: '「海边的画室」通过了您的入社申请', ago: 8 * day, isRead: true },
  {
    messageOrigin: 3,
    title: 'D8',
    content: '您参与的抽奖「星海立牌一套」已开奖',
    extraData: { id: 1 },
    ago: 4 * day,
    isRead: true,
  },
  {
    messageOrigin: 1,
    title: 'C4',
    content: '您在「小熊掌柜的小摊」的订单已取货',
    ago: 30 * hour,
  },
  { messageOrigin: 0, title: 'A2', content: '您的订单已发货', ago: 50 * hour, isRead: true },
  {
    messageOrigin: 4,
    content: '赞了你的动态',
    from: '青柠汽水',
    articleId: 1,
    articleTitle: '上海展返图！今天的光真的太好了',
    articlePic: '/app/pictures/post-01.webp',
    ago: 50 * minute,
  },
  {
    messageOrigin: 4,
    content: '收藏了你的动态',
    from: '小鹿',
    articleId: 1,
    articleTitle: '上海展返图！今天的光真的太好了',
    articlePic: '/app/pictures/post-01.webp',
    ago: 3 * hour,
  },
  {
    messageOrigin: 4,
    content: '赞了你的动态',
    from: '阿圆',
    articleId: 2,
    articleTitle: '新到的立牌开箱',
    articlePic: '/app/pictures/post-02.webp',
    ago: 22 * hour,
  },
  { messageOrigin: 5, content: '关注了你', from: '柠檬不酸', ago: 2 * day, isRead: true },
  { messageOrigin: 5, content: '关注了你', from: '橘子味的风', ago: 6 * day, isRead: true },
  {
    messageOrigin: 6,
    title: 'F2',
    content: '<p>求摊位号！明天冲，一起吗</p>',
    from: '小明明',
    articleId: 1,
    articleTitle: '上海展返图！今天的光真的太好了',
    articlePic: '/app/pictures/post-01.webp',
    ago: 40 * minute,
  },
  {
    messageOrigin: 6,
    title: 'F1',
    content: '<p>@林小满 快看这个柄图</p>',
    from: '团长阿柚',
    articleId: 3,
    articleTitle: '星海第三弹拼团，差 6 位截团',
    articlePic: '/app/pictures/post-05.webp',
    ago: 5 * day,
    isRead: true,
  },
]
