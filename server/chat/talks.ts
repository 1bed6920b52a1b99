const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

export const ownerName = '林小满'

export interface Talk {
  peer: string
  /** How long ago the last line was written. */
  ago: number
  unread: number
  /** Lines that begin with ">" are the sample person's own. */
  lines: string[]
  isTop?: boolean
  noDisturb?: boolean
}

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
