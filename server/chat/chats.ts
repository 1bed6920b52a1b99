import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { table } from '../core/table'
import { personNamed } from '../world/people'
import { pictureName } from '../world/pictureName'

/** One user's side of a conversation. */
export interface ChatFriendRow {
  id: number
  ownerId: number
  /** The peer, or the group. */
  friendId: number
  type: 0 | 1
  isTop: boolean
  noDisturb: boolean
  hidden: boolean
  createTime: number
}

export interface PrivateMessageRow {
  id: number
  fromUserId: number
  toUserId: number
  content: string
  createTime: number
  isRead: boolean
}

export interface ChatGroupRow {
  id: number
  groupName: string
  groupAvatarUrl: string
  notice: string
  /** 0 once it has been dissolved. */
  valid: 0 | 1
}

export interface ChatGroupMemberRow {
  id: number
  groupId: number
  userId: number
  /** 0 owner, 2 member. */
  memberRole: 0 | 2
  createTime: number
}

export interface GroupMessageRow {
  id: number
  groupId: number
  fromUserId: number
  clientMsgId: string
  content: string
  createTime: number
}

export interface SystemMessageRow extends SystemMessageRecord {
  id: number
  userId: number
  isRead: boolean
  createTime: number
}

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

const textContent = (text: string) =>
  JSON.stringify(text.startsWith('/app/') ? { type: 'image', content: text } : { type: 'text', content: text })

const ownerName = '林小满'

interface Talk {
  peer: string
  /** How long ago the last line was written. */
  ago: number
  unread: number
  /** Lines that begin with ">" are the sample person's own. */
  lines: string[]
  isTop?: boolean
  noDisturb?: boolean
}

const talks: Talk[] = [
  {
    peer: '青柠汽水',
    ago: 6 * minute,
    unread: 2,
    lines: [
      '你明天几点到？我大概九点半在南门',
      '>九点就去排队，帮你带一份！',
      '/app/pictures/post-03.webp',
      '团长说就剩三套了，你要哪款',
      '>冲！我已经下单了',
      '那我把地址发团长了',
      '明天见～记得带充电宝',
    ],
    isTop: true,
  },
  {
    peer: '团长阿柚',
    ago: 20 * hour,
    unread: 1,
    lines: ['第三弹的尾款下周开', '>好的，我设个闹钟', '/app/pictures/goods-02.webp'],
  },
  { peer: '今天也要吃谷', ago: 5 * day, unread: 0, lines: ['>小卡寄出啦，顺丰', '谢谢你！小卡收到啦'] },
  { peer: '小明明', ago: 2 * hour, unread: 3, lines: ['返图修好了', '一共 27 张，发你网盘？', '提取码是 pllu'] },
  { peer: '阿圆', ago: 26 * hour, unread: 0, lines: ['周六一起吃饭吗', '>吃！吃那家圆圆的舒芙蕾'] },
  { peer: '小鹿', ago: 2 * day, unread: 0, lines: ['>鹿角借我两天行不行', '拿去，别掉漆就行哈哈'] },
  {
    peer: '木木不困',
    ago: 3 * hour,
    unread: 5,
    lines: ['睡了吗', '第八集看了吗', '我哭了', '真的哭了', '好吧你睡了'],
    noDisturb: true,
  },
  { peer: '蓝莓松饼', ago: 9 * day, unread: 0, lines: ['徽章换不换？', '>换！我有两个重复的'] },
  { peer: '星野咕咕', ago: 12 * day, unread: 0, lines: ['>老师稿子……', '在画了在画了（新建文件夹）'] },
  { peer: '云朵贩卖机', ago: 30 * day, unread: 0, lines: ['新的贴纸到货，老朋友包邮'] },
  { peer: '小熊掌柜', ago: 3 * day, unread: 0, lines: ['>请问摊位在几号馆？', '2 号馆 B17，认准小熊招牌'] },
  { peer: '夜航船', ago: 400 * day, unread: 0, lines: ['去年说好的影评合集，我写完了。', '>这就去看！'] },
]

interface GroupTalk {
  name: string
  picture: number
  notice: string
  members: string[]
  ago: number
  /** "Name: text", oldest first; the first member owns the group. */
  lines: string[]
}

const groupTalks: GroupTalk[] = [
  {
    name: '漫展小队',
    picture: 12,
    notice: '周六九点南门集合，带好身份证和水。走散了在小熊招牌下面等。',
    members: [
      ownerName,
      '阿圆',
      '青柠汽水',
      '小鹿',
      '小明明',
      '柠檬不酸',
      '七七同学',
      '白桃乌龙',
      '糯米团子',
      '一颗豆',
    ],
    ago: 17 * hour,
    lines: [
      `${ownerName}: 大家票都抢到了吗`,
      '小鹿: 抢到了！',
      '柠檬不酸: 第一次去漫展，要带什么呀',
      '小明明: 水、充电宝、还有钱包（要扛住）',
      '七七同学: 无料我做了 50 份，见面发',
      '白桃乌龙: /app/pictures/post-08.webp',
      '一颗豆: 好好看！',
      '阿圆: 几点到？我在南门',
    ],
  },
  {
    name: '星海三弹拼团群',
    picture: 4,
    notice: '截团前都可以改数量，截团后不退不换。尾款通知会发在群里。',
    members: [
      '团长阿柚',
      ownerName,
      '小鹿',
      '今天也要吃谷',
      '蓝莓松饼',
      '月见草',
      '豆沙面包',
      '雾里看画',
      '草莓收音机',
    ],
    ago: 2 * day,
    lines: [
      '团长阿柚: 还差 6 位截团，姐妹们冲',
      '月见草: 立牌 A 款加一套',
      '豆沙面包: 我也加',
      `${ownerName}: 已付定金`,
      '小鹿: 尾款什么时候开',
    ],
  },
  {
    name: '周末拍照搭子',
    picture: 21,
    notice: '',
    members: ['小明明', ownerName, '小鹿', '橘子味的风', '山茶花开了'],
    ago: 6 * day,
    lines: ['橘子味的风: 滨江的花开了', '小明明: 周日下午四点，光最好', `${ownerName}: 我带反光板`],
  },
]

/** One line a few minutes after the other, the last one at its own moment. */
const timeOf = (now: number, { ago, lines }: { ago: number; lines: string[] }, line: number) =>
  now - ago - (lines.length - 1 - line) * 4 * minute

export const chatFriends = table<ChatFriendRow>('chatFriends', (seed) => {
  const owner = personNamed(seed.db, ownerName)
  const side = (ownerId: number, friendId: number, type: 0 | 1) => ({
    ownerId,
    friendId,
    type,
    isTop: false,
    noDisturb: false,
    hidden: false,
    createTime: seed.now - 60 * day,
  })
  return [
    ...talks.flatMap(({ peer, isTop = false, noDisturb = false }) => {
      const friend = personNamed(seed.db, peer)
      return [{ ...side(owner.id, friend.id, 0), isTop, noDisturb }, side(friend.id, owner.id, 0)]
    }),
    ...seed
      .db(chatGroupMembers)
      .all()
      .map(({ userId, groupId }) => side(userId, groupId, 1)),
  ]
})

export const chatMessages = table<PrivateMessageRow>('chatMessages', (seed) => {
  const owner = personNamed(seed.db, ownerName)
  return talks
    .flatMap((talk) => {
      const friend = personNamed(seed.db, talk.peer)
      return talk.lines.map((line, index) => {
        const isMine = line.startsWith('>')
        return {
          fromUserId: isMine ? owner.id : friend.id,
          toUserId: isMine ? friend.id : owner.id,
          content: textContent(line.replace(/^>/, '')),
          createTime: timeOf(seed.now, talk, index),
          isRead: index < talk.lines.length - talk.unread,
        }
      })
    })
    .sort((a, b) => a.createTime - b.createTime)
})

export const chatGroups = table<ChatGroupRow>('chatGroups', () =>
  groupTalks.map(({ name, picture, notice }) => ({
    groupName: name,
    groupAvatarUrl: `/app/pictures/${pictureName('avatar', picture)}`,
    notice,
    valid: 1,
  })),
)

export const chatGroupMembers = table<ChatGroupMemberRow>('chatGroupMembers', (seed) =>
  groupTalks.flatMap((talk, index) =>
    talk.members.map((name, place) => ({
      groupId: index + 1,
      userId: personNamed(seed.db, name).id,
      memberRole: place === 0 ? (0 as const) : (2 as const),
      createTime: timeOf(seed.now, talk, 0) - day,
    })),
  ),
)

export const chatGroupMessages = table<GroupMessageRow>('chatGroupMessages', (seed) =>
  groupTalks
    .flatMap((talk, index) =>
      talk.lines.map((line, place) => {
        const [name = '', text = ''] = line.split(/: (.*)/)
        return {
          groupId: index + 1,
          fromUserId: personNamed(seed.db, name).id,
          clientMsgId: '',
          content: textContent(text),
          createTime: timeOf(seed.now, talk, place),
        }
      }),
    )
    .sort((a, b) => a.createTime - b.createTime),
)

interface Notice extends Partial<SystemMessageRecord> {
  messageOrigin: number
  ago: number
  isRead?: boolean
  from?: string
}

const notices: Notice[] = [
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
    extraData: { id: 1 },
    ago: 3 * day,
    isRead: true,
  },
  { messageOrigin: 0, title: 'A2', content: '您的订单已发货', extraData: { id: 1 }, ago: 30 * minute },
  {
    messageOrigin: 4,
    content: '赞了你的帖子',
    from: '青柠汽水',
    articleId: 1,
    articleTitle: '上海展返图！今天的光真的太好了',
    articlePic: '/app/pictures/post-01.webp',
    ago: 50 * minute,
  },
  {
    messageOrigin: 4,
    content: '收藏了你的帖子',
    from: '小鹿',
    articleId: 1,
    articleTitle: '上海展返图！今天的光真的太好了',
    articlePic: '/app/pictures/post-01.webp',
    ago: 3 * hour,
  },
  {
    messageOrigin: 4,
    content: '赞了你的帖子',
    from: '阿圆',
    articleId: 2,
    articleTitle: '新到的立牌开箱',
    articlePic: '/app/pictures/post-02.webp',
    ago: 22 * hour,
  },
  { messageOrigin: 5, content: '关注了你', from: '一颗豆', ago: 2 * day, isRead: true },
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

export const systemMessageRecords = table<SystemMessageRow>('systemMessageRecords', (seed) =>
  notices
    .map(({ ago, from, isRead = false, ...notice }) => {
      const sender = from ? personNamed(seed.db, from) : undefined
      return {
        ...notice,
        userId: personNamed(seed.db, ownerName).id,
        isRead,
        createTime: seed.now - ago,
        ...(sender && {
          fromUserId: sender.id,
          fromUserName: sender.name,
          fromUserAvatar: sender.profilePictureUrl,
        }),
      }
    })
    .sort((a, b) => a.createTime - b.createTime),
)
