import { tradeNumber } from '../commerce/payments'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

export const ownerName = '林小满'

/** A card, with what it knows of the town when it starts. */
type Card = (now: number) => string

interface Talk {
  /** Whose lines begin with ">"; 林小满 where nobody is named. */
  owner?: string
  peer: string
  /** How long ago the last line was written. */
  ago: number
  unread: number
  lines: (string | Card)[]
  isTop?: boolean
  noDisturb?: boolean
}

/** An order of 林小满's that its store lets her hand over: it is among those of the stores. */
const offered = { id: 400015, userName: ownerName, tranferRecordId: 1 }
const offer: Card = (now) =>
  JSON.stringify({
    type: 'shopTransfer',
    content: { ...offered, orderNo: tradeNumber(now - 26 * hour, offered.id) },
  })

export const talks: Talk[] = [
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
    lines: ['第三弹明晚截团，别忘了', '>好的，我设个闹钟', '/app/pictures/goods-02.webp'],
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

  {
    owner: '团长阿柚',
    peer: '小鹿',
    ago: 5 * hour,
    unread: 1,
    lines: ['二弹的两单先帮我囤着', '>好，满 7 天才开始算囤货费', '那我等月海挂件到了一起排发'],
  },
  {
    owner: '团长阿柚',
    peer: '小明明',
    ago: 90 * minute,
    unread: 0,
    lines: ['>今晚帮我核一下月海挂件的付款凭证', '核完了，有一单金额对不上', '>我去问问她'],
  },
  {
    owner: '团长阿柚',
    peer: '青柠汽水',
    ago: 28 * hour,
    unread: 0,
    lines: ['>月海的柄图可以用你那张海边吗', '可以，记得署名就好', '>一定！成品留两套给你'],
  },
  {
    owner: '团长阿柚',
    peer: '木木不困',
    ago: 4 * day,
    unread: 0,
    lines: ['团长，凌晨三点下单算哪天', '>算你该睡觉的那天'],
  },
  {
    owner: '小鹿',
    peer: '木木不困',
    ago: 11 * hour,
    unread: 0,
    lines: ['>闪卡你排在第几行', '刚下单，还没付', '>快付，再不付就关单了'],
  },
  {
    owner: '云朵贩卖机',
    peer: '青柠汽水',
    ago: 7 * hour,
    unread: 1,
    lines: ['>新贴纸的色差你帮我看看', '右边那版更像傍晚', '/app/pictures/goods-18.webp', '>就它了', offer],
  },
  {
    owner: '云朵贩卖机',
    peer: '七七同学',
    ago: 6 * hour,
    unread: 1,
    lines: ['下个月还有盲袋吗', '>有，这次多了会下雪的那朵', offer],
  },
]
