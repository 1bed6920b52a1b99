import { ownerName } from './talks'

const hour = 3600_000
const day = 24 * hour

interface GroupTalk {
  name: string
  picture: number
  notice: string
  members: string[]
  /** Those among the members who help the owner. */
  admins?: string[]
  ago: number
  /** "Name: text", oldest first; the first member owns the group. */
  lines: string[]
}

export const groupTalks: GroupTalk[] = [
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
    notice: '截团前想改单请联系我，截团后不退不换。到货和排发的通知会发在群里。',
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
      '小明明',
      '阿圆',
      '七七同学',
    ],
    admins: ['小明明', '阿圆', '七七同学'],
    ago: 2 * day,
    lines: [
      '团长阿柚: 还差 6 位截团，姐妹们冲',
      '月见草: 立牌 A 款加一套',
      '豆沙面包: 我也加',
      `${ownerName}: 我再看看柄图，流星那枚好难选`,
      '小鹿: 截团以后多久到货呀',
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

  {
    name: '小满的谷子铺｜下单群',
    picture: 8,
    notice: '下单后自动进群。周三、周六发货，急件请先说一声。',
    members: [ownerName, '小明明', '小鹿', '阿圆', '山茶花开了', '糯米团子', '海盐芝士'],
    admins: ['小明明', '小鹿', '阿圆'],
    ago: 4 * day,
    lines: ['糯米团子: 海盐徽章还会补货吗', `${ownerName}: 还有十枚，拍完这批就换新图啦`, '阿圆: 今天的包裹都贴好单了'],
  },
  {
    name: '云朵杂货铺｜下单群',
    picture: 25,
    notice: '盲袋不拆不换，漏发少发请带开箱视频来找我。',
    members: ['云朵贩卖机', '小明明', '小鹿', '阿圆', ownerName, '青柠汽水', '月见草'],
    admins: ['小明明', '小鹿', '阿圆'],
    ago: 8 * day,
    lines: ['月见草: 我抽到了会下雨的那朵！', '云朵贩卖机: 恭喜，它脾气有点大，记得哄', `${ownerName}: 求晴换雨`],
  },
]
