import type { BoothSettings } from '../../src/api/booth'
import { stallState } from '../../src/utils/codes'
import { ownCode, ownCodes, type SampleListing } from '../world/listings'

/** What is left out is as most stalls have it. */
interface SampleStall extends SampleListing, Partial<BoothSettings> {
  title: string
  /** Its first line stands on cards. */
  notice: string
  status: number
  /** "10:00-18:00". */
  hours?: string
}

const { draft, waiting, open, closed, ended } = stallState
const [byScan, inQueue] = [1, 2]
const byItself = 1

export const sampleStalls: SampleStall[] = [
  {
    owner: '小熊掌柜',
    title: '小熊掌柜的小摊',
    pictures: 'post-04 goods-04',
    tags: '漫展 原创',
    notice: '徽章、立牌、小熊挂件，认准门口那只会鞠躬的熊\n2 号馆 B17，先扫码取号，叫到再付款。',
    status: open,
    type: inQueue,
  },
  {
    owner: '林小满',
    title: '林小满的抽屉',
    pictures: 'post-54 goods-18 goods-22',
    tags: '谷子 手帐',
    notice: '清出来的好心情：贴纸、明信片、收纳册\n满 50 元送一张小熊贴纸。',
    status: open,
  },
  {
    owner: '云朵贩卖机',
    title: '云朵贩卖机｜原创贴纸',
    pictures: 'post-26 goods-34',
    tags: '原创 手帐',
    notice: '会飘，会下雨，不会掉胶\n扫摊位上的码才能下单，付款后请上传凭证。',
    status: open,
    type: byScan,
    ...ownCodes,
  },
  {
    owner: '团长阿柚',
    title: '阿柚的现货角',
    pictures: 'post-28 goods-10',
    tags: '谷子 拼团',
    notice: '拼团余量，现货现发，认领请报柄图',
    status: open,
  },
  {
    owner: '南瓜不是瓜',
    title: '南瓜涂装铺',
    pictures: 'post-43 goods-06',
    tags: '手办 手作',
    notice: '补色、修腿、换底座，现场可看进度\n小件当天取，大件留电话。',
    status: waiting,
  },
  {
    owner: '青柠汽水',
    title: '汽水画片站',
    pictures: 'post-10 goods-37',
    tags: '画画 原创',
    notice: '手绘头像现场画，二十分钟一张',
    status: open,
  },
  {
    owner: '海盐芝士',
    title: '海边的画室合志摊',
    pictures: 'post-48 goods-36',
    tags: '画画 漫展',
    notice: '第四本《夏天的第一口冰》首发\n社员值班表贴在桌子背面。',
    status: waiting,
  },
  {
    owner: '机械猫修理铺',
    title: '机械猫零件柜',
    pictures: 'post-18 goods-30',
    tags: '手办 手作',
    notice: '底座、支架、螺丝，还有一点点机油味',
    status: closed,
  },
  {
    owner: '糯米团子',
    title: '痛包装修材料店',
    pictures: 'post-07 goods-35',
    tags: '痛包 手作',
    notice: '底板、透明层、别针，按斤卖也行',
    status: open,
  },
  {
    owner: '月见草',
    title: '月亮手帐铺',
    pictures: 'post-51 goods-38',
    tags: '手帐',
    notice: '票根贴、和纸胶带、旧邮票\n每天十点开摊，太阳下山就收。',
    status: closed,
    openType: byItself,
    hours: '10:00-17:30',
  },
  {
    owner: '雾里看画',
    title: '旧画集小书摊',
    pictures: 'post-20 goods-20',
    tags: '画画 安利',
    notice: '可以翻，可以坐，可以聊作者',
    status: open,
    ...ownCode,
  },
  {
    owner: '小鹿',
    title: '小鹿的森林手作',
    pictures: 'post-34 goods-05',
    tags: '手作 cos',
    notice: '披风、花环、兽耳发夹',
    status: closed,
  },
  {
    owner: '星野咕咕',
    title: '咕咕本子铺（真的有货）',
    pictures: 'post-38 goods-36',
    tags: '原创 画画',
    notice: '这次没有咕',
    status: open,
  },
  {
    owner: '蓝莓松饼',
    title: '松饼和徽章',
    pictures: 'post-22 goods-33',
    tags: '谷子 探店',
    notice: '买三枚徽章送一块松饼，松饼限量',
    status: closed,
  },
  {
    owner: '七七同学',
    title: '无料交换桌',
    pictures: 'post-31 goods-07',
    tags: '扩列 漫展',
    notice: '不卖东西，只换快乐',
    status: open,
  },
  {
    owner: '阿澈',
    title: '声优签名板交换',
    pictures: 'post-58 goods-03',
    tags: '追番 扩列',
    notice: '只看不卖，看完请鼓掌',
    status: ended,
  },
  {
    owner: '林小满',
    title: '秋天的摊（还没想好名字）',
    pictures: 'post-32',
    notice: '',
    status: draft,
    paymentType: undefined,
  },
  {
    owner: '林小满',
    title: '小满的签绘排队摊',
    pictures: 'post-42 goods-11',
    tags: '漫展 画画',
    notice: '和 @青柠汽水 一起坐班，开摊当天现场放号\n每人一张，请提前想好要画谁。',
    status: waiting,
    type: inQueue,
  },
  {
    owner: '林小满',
    title: '小满的徽章交换角',
    pictures: 'post-40 goods-17',
    tags: '谷子 扩列',
    notice: '重复的拿来换，差价用贴纸补\n午休中，两点回来。',
    status: closed,
    type: byScan,
  },
  {
    owner: '林小满',
    title: '春天的谷子集市',
    pictures: 'post-29 goods-39',
    tags: '谷子 漫展',
    notice: '收摊啦，谢谢每一位蹲在地上挑徽章的朋友',
    status: ended,
  },
]
