import { collection, stallOrderState, stallPayment } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import type { OrderMark } from '../commerce/marks'
import { tradeNumber } from '../commerce/payments'
import type { SoldLine } from '../commerce/selling'
import type { Db, Seed } from '../core'
import { personNamed } from '../world/people'
import { stallGoods, stallSpecifications } from './goods'
import { isLive, type StallOrderRow } from './orders'
import { busyStall, sampleLine } from './sampleLine'
import { stallNamed } from './stalls'

interface SampleOrder {
  stall: string
  serialNo: number
  buyer: string
  /** "星空徽章*3 旅行明信片:上海 发夹@0.10": pieces, a specification, a price of those days. */
  goods: string
  state: keyof typeof stallOrderState
  /** How long ago. */
  minutes: number
  gift?: string
  remark?: string
  /** "先发 !熟客": the second is none of the buyer's business. */
  marks?: string
  /** What went back didn't arrive. */
  hasLostRefund?: boolean
}

const drawer = '林小满的抽屉'
const hour = 60
const gift = '小熊贴纸'

const manyMarks = '先发 易碎 礼物 加急 自取 等人 两袋 送卡 拍照 常客 学生 远路 有猫 怕晒 轻放 换袋 要签 生日 同行 留言'

/** What has brought money stands first: the wallets of the town know these orders by their ids. */
const samples: SampleOrder[] = [
  { stall: drawer, serialNo: 1, buyer: '木木不困', goods: '星空徽章*3', state: 'done', minutes: 620 * hour, gift },
  { stall: drawer, serialNo: 2, buyer: '糯米团子', goods: '星空徽章*2', state: 'done', minutes: 500 * hour },
  ...['兽耳发夹@0.10', '花环@0.20'].map((goods, index): SampleOrder => {
    const minutes = [400, 210][index]! * hour
    return { stall: '小鹿的森林手作', serialNo: index + 1, buyer: '七七同学', goods, state: 'done', minutes }
  }),
  ...(
    [
      [3, '七七同学', '草莓贴纸*2', 'cancelled', 40 * hour, { hasLostRefund: true, remark: '临时去不了现场了' }],
      [4, '阿圆', '限定色纸*2', 'timedOut', 39 * hour],
      [5, '海盐芝士', '退潮的海', 'cancelled', 38 * hour],
      [6, '山茶花开了', '灯塔与猫*2 鲸鱼贴纸', 'verified', 30 * hour],
      [7, '月见草', '旅行明信片:上海*2 旅行明信片:苏州', 'toVerify', 28 * hour, { remark: '两张上海，一张苏州' }],
      [8, '七七同学', '星空徽章', 'toVerify', 27 * hour, { marks: '先发 !熟客' }],
      [9, '今天也要吃谷', '星空徽章*2 小猫贴纸*3', 'toVerify', 26 * hour, { marks: manyMarks }],
      [10, '豆沙面包', '草莓贴纸*5', 'timedOut', 25 * hour],
      [11, '雾里看画', '灯塔与猫*4', 'verified', 8 * hour],
      [12, '白桃乌龙', '限定色纸*2', 'toVerify', 7 * hour],
      [13, '夜航船', '鲸鱼贴纸*2 海鸥贴纸*2', 'cancelled', 6 * hour],
      [14, '小明明', '星空徽章*3', 'toVerify', 5 * hour, { gift }],
      [15, '星野咕咕', '小熊贴纸纪念@5.00', 'toVerify', 4 * hour],
      [16, '阿圆', '退潮的海*2', 'verified', 3 * hour],
      [17, '蓝莓松饼', '旅行明信片:成都*3', 'toVerify', 2 * hour],
      [18, '青柠汽水', '星空徽章', 'toVerify', 50],
      [19, '青柠汽水', '星空徽章*3', 'toVerify', 45, { gift }],
      [20, '小鹿', '星空徽章', 'unpaid', 4],
      [21, '云朵贩卖机', '樱花胶带', 'cancelled', 3.5],
      [22, '团长阿柚', '限定色纸*3', 'toVerify', 3],
      [23, '机械猫修理铺', '灯塔与猫', 'unpaid', 2],
    ] satisfies [number, string, string, SampleOrder['state'], number, Partial<SampleOrder>?][]
  ).map(([serialNo, buyer, goods, state, minutes, rest]): SampleOrder => ({
    stall: drawer,
    serialNo,
    buyer,
    goods,
    state,
    minutes,
    ...rest,
  })),
  ...sampleLine.flatMap(({ serialNo, buyer, state, minutes = 0, goods }): SampleOrder[] => {
    if (!goods) return []
    const stateOfOrder = state === 'done' || state === 'passed' ? state : 'toVerify'
    return [{ stall: busyStall, serialNo, buyer, goods, state: stateOfOrder, minutes }]
  }),
]

const firstId = 300001

export const sampleOrderId = (stall: string, serialNo: number) =>
  firstId + samples.findIndex((sample) => sample.stall === stall && sample.serialNo === serialNo)

function readGoods(text: string) {
  return text.split(' ').map((word) => {
    const [, name = '', specName = '', price, quantity = '1'] =
      /^([^:@*]+)(?::([^@*]+))?(?:@([\d.]+))?(?:\*(\d+))?$/.exec(word)!
    return { name, specName, price, quantity: Number(quantity) }
  })
}

const linesOf = (db: Db, shopId: number, text: string, gift: number): SoldLine[] =>
  readGoods(text).map(({ name, specName, price, quantity }) => {
    const goods = db(stallGoods).filter((row) => row.shopId === shopId && row.name === name)[0]
    const chosen = specName
      ? db(stallSpecifications).filter((row) => row.goodsId === goods?.id && row.name === specName)[0]
      : undefined
    return {
      goodsId: goods?.id ?? 0,
      specId: chosen?.id,
      name,
      specName,
      filePath: goods?.filePath ?? '',
      price: price ? toFen(price) : ((chosen ?? goods)?.price ?? 0),
      quantity,
      gift,
    }
  })

const marksOf = (text = ''): OrderMark[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((word) => ({ type: word.startsWith('!') ? 1 : 0, content: word.replace('!', '') }))

const minute = 60_000
const { unpaid, timedOut, verified, done } = stallOrderState

export function sampleStallOrders({ db, now, between }: Seed): StallOrderRow[] {
  return samples.map((sample, index) => {
    const { id: stallId } = stallNamed(db, sample.stall)
    const id = firstId + index
    const time = now - sample.minutes * minute
    const status = stallOrderState[sample.state]
    const wasPaid = isLive({ status }) && status !== unpaid
    const hasGone = status === verified || status === done
    return {
      id,
      orderNo: tradeNumber(time, id),
      serialNo: sample.serialNo,
      stallId,
      status,
      time,
      userId: personNamed(db, sample.buyer).id,
      paymentType: collection.platform,
      lines: [...linesOf(db, stallId, sample.goods, 0), ...(sample.gift ? linesOf(db, stallId, sample.gift, 1) : [])],
      discount: 0,
      remark: sample.remark ?? '',
      marks: marksOf(sample.marks),
      vouchers: [],
      payStatus: sample.hasLostRefund
        ? stallPayment.refundLost
        : wasPaid
          ? stallPayment.paid
          : status === timedOut || status === unpaid
            ? stallPayment.due
            : stallPayment.refunded,
      code: `${id}${between(100_000, 999_999)}`,
      paidAt: wasPaid || sample.hasLostRefund ? time + minute : undefined,
      verifiedAt: hasGone ? time + 6 * minute : undefined,
      finishedAt: status === done ? time + 9 * minute : undefined,
    }
  })
}
