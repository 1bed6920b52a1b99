/*
 * Expands one list of written orders into order rows, their goods lines and their payments. The
 * three exports walk `samples` in the same sequence and take place + 1 as the order id, so the
 * orders have to be stored in that sequence with ids from 1. Titles and names are looked up in the
 * database, which means people, group-buys and goods must be there before. Dispatch ids are worked
 * out from the key order of `sampleParcels` instead of being looked up.
 */
import { groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import { tradeNumber } from '../commerce/payments'
import type { Db, Seed } from '../core'
import { personNamed } from '../world/people'
import { pictureAddress } from '../world/pictures'
import { firstDispatchId } from './dispatches'
import { groupGoods } from './goods'
import { groupBuyNamed, type GroupBuyRow } from './groupBuys'
import type { GroupOrderLine, GroupOrderNode, GroupOrderRow } from './orders'
import { nodesFor } from './paymentNodes'
import { scheduledOrders } from './sampleBoxes'
import type { SampleOrder } from './sampleOrder'
import { sampleParcels, type ParcelName } from './sampleParcels'

export const sharedGroupBuy = '星海第三弹徽章拼团'

/** Who brought whom to it, and how many sheets of stickers each of them took. */
export const sharers: Record<string, Record<string, number>> = {
  小明明: { 小鹿: 1, 阿圆: 2, 七七同学: 1 },
  青柠汽水: { 木木不困: 3, 糯米团子: 1 },
  星野咕咕: { 海盐芝士: 2 },
}

/**
 * These titles are lookup keys for `groupBuyNamed`, so they must match the stored group-buys
 * letter for letter.
 */
const [stands, book, badges, charms] = ['月海立牌拼团', '月海画集预订', '星海第二弹（已截团）', '月海挂件拼团']
/**
 * In hours, as `hours` is: `12 * minute` is an order placed twelve minutes ago.
 */
const minute = 1 / 60

/**
 * Orders of one member, whose name is filled in when `samples` is put together. An order whose
 * parcel is unpaid or cancelled stays at `toDispatch`; with other parcels the order has the
 * parcel's state. In the generated cancelled ones both lists are indexed by the same remainder,
 * which keeps goods with the group-buy that sells them: index 4 is a charm, 320 + 4 * 17 = 388
 * hours old.
 */
const mine: Omit<SampleOrder, 'buyer'>[] = [
  { groupBuy: stands, goods: '浪花立牌*2', state: 'unpaid', hours: 12 * minute },
  { groupBuy: book, goods: '画集', state: 'unpaid', hours: minute },
  { groupBuy: badges, goods: '深海徽章*2', state: 'unpaid', hours: 20 },
  {
    groupBuy: stands,
    goods: '月海立牌',
    state: 'paid',
    hours: 44,
    gift: '月光底座',
    marks: '优先 !跑单',
    vouchers: 1,
    remark: '请用气泡纸包好',
  },
  { groupBuy: book, goods: '画集', state: 'restDue', hours: 700, surcharge: 5 },
  { groupBuy: book, goods: '画集', state: 'restPaid', hours: 760 },
  { groupBuy: stands, goods: '月海立牌*2 浪花立牌*2', state: 'toDispatch', hours: 1000, stocked: 37 },
  { groupBuy: book, goods: '签绘色纸', state: 'toDispatch', hours: 900, stocked: 5, lostRefund: 4 },
  { groupBuy: badges, goods: '灯塔挂件', state: 'toDispatch', hours: 1100, stocked: 3, parcel: 'refundLost' },
  { groupBuy: stands, goods: '月光底座*2', state: 'toDispatch', hours: 1010, stocked: 8, parcel: 'unpaid' },
  { groupBuy: stands, goods: '浪花立牌', state: 'toDispatch', hours: 1020, stocked: 7, parcel: 'failed' },
  { groupBuy: stands, goods: '月光底座', state: 'toDispatch', hours: 1030, stocked: 6, parcel: 'cancelled' },
  {
    groupBuy: stands,
    goods: '月海立牌',
    state: 'toShip',
    hours: 1040,
    stocked: 12,
    parcel: 'toShip',
    isHandedOver: true,
  },
  { groupBuy: stands, goods: '月海立牌 月光底座*2', state: 'shipped', hours: 1050, stocked: 20, parcel: 'shipped' },
  { groupBuy: book, goods: '画集书衣*2', state: 'received', hours: 1060, stocked: 20, parcel: 'signed' },
  { groupBuy: stands, goods: '浪花立牌*3', state: 'done', hours: 1400, stocked: 40, parcel: 'done' },
  { groupBuy: badges, goods: '水母徽章*2', state: 'done', hours: 1450, stocked: 45, parcel: 'doneByCodes' },
  { groupBuy: stands, goods: '月海立牌', state: 'timedOut', hours: 300 },
  ...Array.from({ length: 11 }, (_, index) => ({
    groupBuy: [stands, charms, badges][index % 3]!,
    goods: ['浪花立牌', '潮汐挂件', '深海徽章'][index % 3]!,
    state: 'cancelled' as const,
    hours: 320 + index * 17,
  })),
]

/**
 * Four marks of type 0 and one of type 1, once `readMarks` has split them.
 */
const five = '优先 老团员 易碎 自提 !欠2元'

/** What the leaders of the town have to do. */
const others: SampleOrder[] = [
  ...(['unpaid', 'paid', 'restDue', 'restPaid'] as const).map((state, index) => ({
    buyer: '小鹿',
    groupBuy: stands,
    goods: '浪花立牌',
    state,
    hours: 0.2 + index * 30,
    ...(state === 'restDue' && { surcharge: 6 }),
  })),
  {
    buyer: '小鹿',
    groupBuy: stands,
    goods: '月海立牌*4',
    state: 'toDispatch',
    hours: 990,
    stocked: 37,
    gift: '月光底座',
    parcel: 'deerUnpaid',
  },
  { buyer: '小鹿', groupBuy: badges, goods: '深海徽章*3', state: 'toDispatch', hours: 1200, stocked: 15 },
  {
    buyer: '小鹿',
    groupBuy: badges,
    goods: '水母徽章',
    state: 'toDispatch',
    hours: 1210,
    stocked: 15,
    gift: '灯塔挂件',
  },
  { buyer: '阿圆', groupBuy: badges, goods: '灯塔挂件*2', state: 'toDispatch', hours: 1220, stocked: 10 },
  { buyer: '阿圆', groupBuy: badges, goods: '深海徽章', state: 'toShip', hours: 1230, stocked: 22, parcel: 'badges1' },
  {
    buyer: '小鹿',
    groupBuy: badges,
    goods: '水母徽章*2',
    state: 'toShip',
    hours: 1240,
    stocked: 22,
    parcel: 'badges2',
  },
  {
    buyer: '小明明',
    groupBuy: badges,
    goods: '灯塔挂件',
    state: 'toShip',
    hours: 1250,
    stocked: 22,
    parcel: 'badges3',
  },
  {
    buyer: '小鹿',
    groupBuy: badges,
    goods: '深海徽章*2',
    state: 'shipped',
    hours: 1260,
    stocked: 30,
    parcel: 'badgesShipped',
  },
  {
    buyer: '阿圆',
    groupBuy: badges,
    goods: '水母徽章',
    state: 'received',
    hours: 1270,
    stocked: 30,
    parcel: 'badgesSigned',
  },
  {
    buyer: '小鹿',
    groupBuy: badges,
    goods: '灯塔挂件',
    state: 'toDispatch',
    hours: 1280,
    stocked: 30,
    parcel: 'badgesCancelled',
  },
  {
    buyer: '阿圆',
    groupBuy: badges,
    goods: '深海徽章*4',
    state: 'done',
    hours: 1290,
    stocked: 40,
    parcel: 'badgesDone',
  },
  { buyer: '小鹿', groupBuy: charms, goods: '流沙挂件*2', state: 'unpaid', hours: 5, vouchers: 1 },
  ...['木木不困', '七七同学', '雾里看画', '糯米团子', '海盐芝士'].map((buyer, index) => ({
    buyer,
    groupBuy: charms,
    goods: '潮汐挂件',
    state: 'unpaid' as const,
    hours: 6 + index * 3,
  })),
  ...['木木不困', '七七同学', '青柠汽水', '糯米团子', '海盐芝士', '月见草', '星野咕咕', '蓝莓松饼', '阿圆'].map(
    (buyer, index) => ({
      buyer,
      groupBuy: charms,
      goods: index % 2 ? '贝壳挂件*2' : '流沙挂件 潮汐挂件',
      state: 'paid' as const,
      hours: 30 + index * 5,
      isClosed: index === 0,
      marks: index === 1 ? five : undefined,
      vouchers: index % 3,
    }),
  ),
  ...['木木不困', '阿圆', '月见草'].map((buyer, index) => ({
    buyer,
    groupBuy: charms,
    goods: '贝壳挂件',
    state: 'restDue' as const,
    hours: 90 + index,
    surcharge: 3,
  })),
  ...[110, 120].map((hours) => ({
    buyer: '小鹿',
    groupBuy: charms,
    goods: '流沙挂件',
    state: 'cancelled' as const,
    hours,
  })),
  { buyer: '雾里看画', groupBuy: charms, goods: '贝壳挂件', state: 'timedOut', hours: 130 },
  { buyer: '糯米团子', groupBuy: charms, goods: '流沙挂件', state: 'restPaid', hours: 140 },
  {
    buyer: '海盐芝士',
    groupBuy: charms,
    goods: '潮汐挂件*2',
    state: 'done',
    hours: 800,
    stocked: 20,
    parcel: 'charmsDone',
  },
  ...['木木不困', '小鹿'].map((buyer, index) => ({
    buyer,
    groupBuy: '谷子收纳册第二版',
    goods: `谷子收纳册*${index ? 4 : 8}`,
    state: 'done' as const,
    hours: 800 - index * 200,
    stocked: 20,
    parcel: (index ? 'binders4' : 'binders8') as ParcelName,
  })),
]

/** The sharing that follows them. */
const cardShareId = Object.keys(sharers).length + 1

/** The first ones came through somebody's sharing: their ids are told by their place. */
const samples: SampleOrder[] = [
  ...Object.values(sharers).flatMap((buyers, share) =>
    Object.entries(buyers).map(([buyer, quantity], index) => ({
      buyer,
      groupBuy: sharedGroupBuy,
      goods: `星轨贴纸*${quantity}`,
      state: 'paid' as const,
      hours: 3 + share * 3 + index,
      shareId: share + 1,
    })),
  ),
  ...mine.map((order) => ({ ...order, buyer: '林小满' })),
  ...others,
  ...scheduledOrders(cardShareId),
]

const hour = 3600_000
const day = 24 * hour

/**
 * Status numbers, not days as in the field `stocked` of an order. An order in one of them is
 * stored with `additional` 1 even when it isn't marked as closed.
 */
const stocked: number[] = [6, 7, 8, 9, 10]

/**
 * "优先 !跑单" becomes a mark of type 0 and one of type 1, the latter without its exclamation mark.
 * Splitting an empty text gives one empty piece, which `filter(Boolean)` drops so that an order
 * without marks gets an empty list.
 */
const readMarks = (marks = '') =>
  marks
    .split(' ')
    .filter(Boolean)
    .map((mark) => ({ type: mark.startsWith('!') ? 1 : 0, content: mark.replace('!', '') }))

const voucher = pictureAddress('voucher-01.webp')

/**
 * Place in `samples` also goes into the order number, from 100001 up, so numbers differ even for
 * orders placed at the same time. The looked-up group-buy must have a payment type, as the order
 * copies it.
 */
export const sampleGroupOrders = ({ db, now }: Seed): Omit<GroupOrderRow, 'id'>[] =>
  samples.map(({ buyer, groupBuy, state, hours, marks, vouchers = 0, remark = '', ...rest }, index) => {
    const { id: grouponId, paymentType } = groupBuyNamed(db, groupBuy)
    // The age in hours is taken back from `now`, so the samples stay equally old whenever they are
    // created.
    const [time, status] = [now - hours * hour, groupOrderState[state]]
    return {
      orderNo: tradeNumber(time, 100001 + index),
      userId: personNamed(db, buyer).id,
      grouponId,
      status,
      time,
      paymentType: paymentType!,
      remark,
      shareId: rest.shareId,
      type: rest.isHandedOver ? 1 : 0,
      marks: readMarks(marks),
      vouchers: Array.from({ length: vouchers }, () => voucher),
      additional: rest.isClosed || stocked.includes(status) ? 1 : 0,
      finishedAt: status === groupOrderState.done ? now - 5 * day : undefined,
    }
  })

/**
 * "浪花立牌*2" gives 2 pieces; without an asterisk, as in "画集", it is 1.
 */
const readLine = (line: string) => {
  const [name = '', quantity = '1'] = line.split('*')
  return { name, quantity: Number(quantity) }
}

/**
 * The search is limited to one group-buy because goods of different group-buys may share a name.
 * The first match is used, and a name that isn't sold there leaves nothing to read an id from, so
 * the seeding fails.
 */
const goodsNamed = (db: Db, groupBuy: string, name: string) => {
  const { id } = groupBuyNamed(db, groupBuy)
  return db(groupGoods).filter((row) => row.shopId === id && row.name === name)[0]!
}

/**
 * Gifts aren't part of `goods`, so they don't count towards the total that `sampleNodes` adds up
 * from here.
 */
const readGoods = (db: Db, { groupBuy, goods }: SampleOrder) =>
  goods.split(' ').map((line) => {
    const { name, quantity } = readLine(line)
    return { goods: goodsNamed(db, groupBuy, name), quantity }
  })

/**
 * Makes a line for each goods of an order and one more for its gift. Every line of the order gets
 * the same stock time and the same parcel, so a sample order can't be split between parcels.
 */
export const sampleLines = ({ db, now }: Seed): Omit<GroupOrderLine, 'id'>[] =>
  samples.flatMap((order, index) => {
    const { gift, parcel, groupBuy } = order
    // A gift is one piece from the same group-buy. Its flag sets the price to 0 below, whatever
    // the goods cost.
    const given = gift ? [{ goods: goodsNamed(db, groupBuy, gift), quantity: 1, gift: 1 }] : []
    // Compared with `undefined` so that 0 would still mean stocked today.
    const stockedAt = order.stocked === undefined ? undefined : now - order.stocked * day
    // Dispatch ids follow the key order: "unpaid" is the first key and gets `firstDispatchId`,
    // "toShip" is the fourth and gets `firstDispatchId + 3`. This holds as long as
    // `sampleDispatches` are stored in their own order from that id on. Without a parcel the value
    // stays `undefined`.
    const dispatchId = parcel && firstDispatchId + Object.keys(sampleParcels).indexOf(parcel)
    return [...readGoods(db, order).map((line) => ({ ...line, gift: 0 })), ...given].map((line) => ({
      orderId: index + 1,
      goodsId: line.goods.id,
      name: line.goods.name,
      specName: '',
      stockedAt,
      dispatchId,
      filePath: line.goods.filePath,
      price: line.gift ? 0 : (line.goods.price ?? 0),
      quantity: line.quantity,
      gift: line.gift,
    }))
  })

/**
 * States in which nothing has been paid, including orders that ran out of time or were cancelled.
 */
const unpaid: string[] = ['unpaid', 'timedOut', 'cancelled']
/**
 * States in which the first payment has been made and the rest can't be paid yet.
 */
const withDeposit: string[] = ['paid']

/** Which of an order's payments have been made by now. */
function statusOf({ state }: SampleOrder, { type }: { type: number }) {
  const { later, due, paid } = paymentState
  // Before the first payment, the rest isn't asked for yet, while other kinds of payment are due.
  if (unpaid.includes(state)) return type === paymentKind.rest ? later : due
  if (type !== paymentKind.rest) return paid
  // Reached for the rest alone: "paid" gives `later`, "restDue" gives `due`, and states further
  // on, such as "toDispatch" or "done", give `paid`.
  return withDeposit.includes(state) ? later : state === 'restDue' ? due : paid
}

/**
 * Lets `nodesFor` split the total by the rules of the group-buy, then sets the status of each part
 * from the state of the order. A surcharge and a lost refund are added after that with a status of
 * their own, so `statusOf` never sees them.
 */
export const sampleNodes = ({ db, now }: Seed): Omit<GroupOrderNode, 'id'>[] =>
  samples.flatMap((order, index) => {
    const groupBuy: GroupBuyRow = groupBuyNamed(db, order.groupBuy)
    // In fen. Goods without a price count as 0.
    const total = readGoods(db, order).reduce((sum, { goods, quantity }) => sum + (goods.price ?? 0) * quantity, 0)
    const nodes = nodesFor(groupBuy, total).map((node) => ({ ...node, status: statusOf(order, node) }))
    const { surcharge, lostRefund } = order
    // The samples give yuan and the rows hold fen: a surcharge of 5 is stored as 500. Zero or
    // nothing adds no payment.
    const more = [
      ...(surcharge
        ? [{ type: paymentKind.surcharge, status: paymentState.due, amount: toFen(surcharge), note: '国际运费分摊' }]
        : []),
      ...(lostRefund
        ? [{ type: paymentKind.refund, status: paymentState.refundAgain, amount: toFen(lostRefund) }]
        : []),
    ]
    // Two minutes after the order was placed. A sample with a paid part has to be older than that,
    // or its payment would lie in the future; the one-minute-old order is unpaid and gets no time.
    const paidAt = now - order.hours * hour + 2 * 60_000
    return [...nodes, ...more].map((node) => ({
      ...node,
      orderId: index + 1,
      discount: 0,
      paidAt: node.status === paymentState.paid ? paidAt : undefined,
    }))
  })
