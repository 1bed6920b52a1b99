/*
 * Builds sample stock and orders for two group-buys: one sold by the box and one around position
 * cards. The shelves are text lines of name, price, stock and picture, while the orders name goods
 * by the same words, so renaming goods here means changing both. `scheduledOrders` puts the box
 * orders first, adds the title of the group-buy to each order, and turns `isBrought` into the
 * share id it is given. The order of the lists matters, since the seeding code counts order ids by
 * place.
 */
import type { SampleGoods, Shelf } from '../commerce/sampleShelves'
import { twoDigits } from '../../src/utils/dates'
import type { SampleOrder } from './sampleOrder'
import type { ParcelName } from './sampleParcels'

export const boxedGroupBuy = '整箱闪卡分盒'
export const cardGroupBuy = '三人立牌，凑齐就发'

/**
 * Labels count from 1 and are padded, while `at` counts from 0: the first call gets "01" and 0.
 */
const numbered = (count: number, line: (number: string, at: number) => string | SampleGoods) =>
  Array.from({ length: count }, (_, at) => line(twoDigits(at + 1), at))

const waiting = { status: 2 }
/**
 * Keeps picture numbers within 01 to 39 by starting over: 38 gives 39, and 39 gives 01 again.
 */
const picture = (at: number) => twoDigits((at % 39) + 1)

/** The boxes of one group-buy: small and large ones, one with too many sets and one with nothing. */
export const boxShelves: Shelf[] = [
  {
    category: '闪卡盒',
    average: 100,
    goods: ['徽章 88.00 5 33', '立牌 105.00 3 32', { ...waiting, line: '色纸 20.00 10 21' }],
  },
  { category: '超配盒', average: 30, goods: ['拍立得 36.00 0 15', '签名卡 24.00 0 13'] },
  {
    category: '默认盒',
    isDefault: true,
    average: 10.5,
    goods: numbered(25, (number, at) => `闪卡${number} ${(8.5 + (at % 5)).toFixed(2)} 20 ${picture(at)}`),
  },
  {
    category: '年末大箱',
    average: 12,
    goods: numbered(30, (number, at) => `年末卡${number} ${(10 + (at % 5)).toFixed(2)} 0 ${picture(at + 7)}`),
  },
  { category: '空盒', average: 20, goods: [] },
]

type Order = Omit<SampleOrder, 'groupBuy'>

const held: Order[] = [
  { buyer: '林小满', goods: '徽章 立牌', state: 'paid', hours: 90 },
  { buyer: '小鹿', goods: '徽章 立牌', state: 'restDue', hours: 88, surcharge: 4 },
  { buyer: '阿圆', goods: '徽章', state: 'restPaid', hours: 80 },
  { buyer: '木木不困', goods: '徽章', state: 'unpaid', hours: 5 / 60 },
  { buyer: '云朵贩卖机', goods: '徽章', state: 'toDispatch', hours: 70, stocked: 1 },
]

/**
 * Six buyers take one set of both goods, whose stock lines say 0. Their orders are 60 down to 55
 * hours old.
 */
const tooMany: Order[] = ['小鹿', '糯米团子', '阿圆', '海盐芝士', '月见草', '雾里看画'].map((buyer, at) => ({
  buyer,
  goods: '拍立得 签名卡',
  state: 'paid',
  hours: 60 - at,
}))

/**
 * Buyer and state have to agree with the parcel of that name in `sampleParcels`. The place picks
 * the goods: the third entry orders `闪卡03*2`.
 */
const sent: [buyer: string, state: Order['state'], parcel: ParcelName][] = [
  ['阿圆', 'toShip', 'cardsToShip'],
  ['小鹿', 'shipped', 'cardsShipped'],
  ['木木不困', 'received', 'cardsSigned'],
  ['糯米团子', 'done', 'cardsDone'],
]

const crowd = '糯米团子 海盐芝士 月见草 星野咕咕 雾里看画 机械猫修理铺 今天也要吃谷 小熊掌柜 云朵贩卖机 木木不困'.split(
  ' ',
)

/**
 * Each of the ten in `crowd` orders ten sets of all thirty goods, so every column of that box gets
 * 100 sets.
 */
const boxOrders: Order[] = [
  ...held,
  ...tooMany,
  ...sent.map(([buyer, state, parcel], at) => ({
    buyer,
    state,
    parcel,
    goods: `闪卡0${at + 1}*2`,
    hours: 98,
    stocked: 2,
  })),
  ...crowd.map((buyer, at) => ({
    buyer,
    state: 'paid' as const,
    hours: 40 - at,
    goods: numbered(30, (number) => `年末卡${number}*10`).join(' '),
  })),
]

/** Friends who came through 林小满's sharing: each has brought her a position card. */
const rivals: (Order & { isBrought?: boolean })[] = [
  { buyer: '阿圆', goods: '主唱立牌', state: 'paid', hours: 60, isBrought: true },
  { buyer: '小明明', goods: '主唱立牌', state: 'paid', hours: 50, isBrought: true },
  { buyer: '林小满', goods: '主唱立牌', state: 'paid', hours: 40 },
  { buyer: '木木不困', goods: '吉他手立牌', state: 'paid', hours: 30, isBrought: true },
]

/** What the schedules of the town show. `shareId`: 林小满's sharing. */
export const scheduledOrders = (shareId: number): SampleOrder[] => [
  ...boxOrders.map((order) => ({ ...order, groupBuy: boxedGroupBuy })),
  ...rivals.map(({ isBrought, ...order }) => ({
    ...order,
    groupBuy: cardGroupBuy,
    shareId: isBrought ? shareId : undefined,
  })),
]
