import { addressCopy } from '../../src/utils/addressCopy'
import { storeOrderState, storeTransferState } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import { addressesOf } from '../account/addresses'
import { freightFor } from '../commerce/freight'
import { tradeNumber } from '../commerce/payments'
import { costOf } from '../commerce/proposals'
import type { SoldLine } from '../commerce/selling'
import type { Db, Seed } from '../core'
import { personNamed } from '../world/people'
import { pictureAddress } from '../world/pictures'
import { storeGoods } from './goods'
import type { StoreOrderRow } from './orders'
import { storeNamed, templateOf } from './stores'
import type { StoreTransferRow } from './transfers'

interface SampleOrder {
  buyer: string
  store: string
  /** "海盐徽章*6 汽水立牌". */
  goods: string
  state: keyof typeof storeOrderState
  /** Hours ago. */
  hours: number
  /** Yuan that are due again. */
  rest?: number
  remark?: string
  /** "优先 !跑单": the second is none of the buyer's business. */
  marks?: string
  vouchers?: number
  number?: string
  transfer?: keyof typeof storeTransferState
}

const [own, clouds, bears] = ['小满的谷子铺', '云朵杂货铺', '小熊仓库']
const minute = 1 / 60
const five = '优先 老顾客 易碎 自提 !欠2元'

/** The first two stand in the wallet of 林小满: what she earned, and what she paid. */
const samples: SampleOrder[] = [
  { buyer: '小鹿', store: own, goods: '海盐徽章*6', state: 'done', hours: 310, number: 'BG5520118', marks: '老顾客' },
  { buyer: '林小满', store: clouds, goods: '明信片*4', state: 'done', hours: 560, number: 'QN3310442' },

  { buyer: '木木不困', store: own, goods: '海鸥徽章*3 汽水立牌', state: 'unpaid', hours: 4 * minute },
  {
    buyer: '青柠汽水',
    store: own,
    goods: '限定立牌',
    state: 'restDue',
    hours: 30,
    rest: 5,
    remark: '可以和上一单一起寄吗',
  },
  { buyer: '七七同学', store: own, goods: '退潮立牌*2', state: 'paid', hours: 21 },
  { buyer: '阿圆', store: own, goods: '海盐徽章 海豚徽章*5 水母徽章*2', state: 'toShip', hours: 9, marks: five },
  { buyer: '雾里看画', store: own, goods: '汽水立牌', state: 'shipped', hours: 70, number: 'BG5520377' },
  { buyer: '糯米团子', store: own, goods: '海獭徽章*10', state: 'received', hours: 150, number: 'YF8820013' },
  { buyer: '海盐芝士', store: own, goods: '限定立牌*2', state: 'timedOut', hours: 200 },
  { buyer: '月见草', store: own, goods: '退潮立牌', state: 'cancelled', hours: 220 },

  { buyer: '林小满', store: clouds, goods: '明信片*4', state: 'unpaid', hours: 12 * minute },
  { buyer: '林小满', store: clouds, goods: '云朵抱枕', state: 'restDue', hours: 28, rest: 12 },
  { buyer: '林小满', store: clouds, goods: '云朵贴纸*5 雨滴贴纸*5', state: 'paid', hours: 40, remark: '贴纸请分开装' },
  { buyer: '林小满', store: clouds, goods: '晚霞徽章*2', state: 'toShip', hours: 33, marks: '优先 !催过两次' },
  { buyer: '林小满', store: clouds, goods: '明信片*4', state: 'toShip', hours: 26, transfer: 'approved' },
  { buyer: '林小满', store: clouds, goods: '风向标挂件 晨雾色纸', state: 'shipped', hours: 75, number: 'BG7000218' },
  { buyer: '林小满', store: clouds, goods: '天气手账', state: 'received', hours: 170, number: 'QN3310977' },
  { buyer: '林小满', store: clouds, goods: '积雨云玩偶', state: 'timedOut', hours: 240 },
  ...Array.from({ length: 11 }, (_, index) => ({
    buyer: '林小满',
    store: clouds,
    state: 'cancelled' as const,
    hours: 250 + index * 19,
    goods: ['晴天海报', '季风小卡*3', '晚霞徽章', '云图画册'][index % 4]!,
  })),
  {
    buyer: '雾里看画',
    store: clouds,
    goods: '晨雾色纸*2',
    state: 'toShip',
    hours: 12,
    marks: five,
    transfer: 'reviewed',
  },
  { buyer: '海盐芝士', store: clouds, goods: '云图画册', state: 'toShip', hours: 18, transfer: 'refused' },
  { buyer: '七七同学', store: clouds, goods: '季风小卡*4', state: 'toShip', hours: 50, transfer: 'received' },

  { buyer: '林小满', store: bears, goods: '木徽章*2', state: 'unpaid', hours: 6, vouchers: 1 },
  { buyer: '林小满', store: bears, goods: '年轮挂件', state: 'paid', hours: 52, transfer: 'withdrawn' },
]

const hour = 3600_000
const day = 24 * hour
const firstId = 400_001

const readLine = (line: string) => {
  const [name = '', quantity = '1'] = line.split('*')
  return { name, quantity: Number(quantity) }
}

const linesFor = (db: Db, { store, goods }: SampleOrder): SoldLine[] =>
  goods.split(' ').map((line) => {
    const { name, quantity } = readLine(line)
    const shopId = storeNamed(db, store).id
    const row = db(storeGoods).filter((one) => one.shopId === shopId && one.name === name)[0]!
    return { goodsId: row.id, name, specName: '', filePath: row.filePath, price: row.price ?? 0, quantity, gift: 0 }
  })

const readMarks = (marks = '') =>
  marks
    .split(' ')
    .filter(Boolean)
    .map((mark) => ({ type: mark.startsWith('!') ? 1 : 0, content: mark.replace('!', '') }))

const stops = ['快件已揽收', '已离开上海转运中心', '已到达目的地网点，正在派送，请保持电话畅通']

const neverPaid: string[] = ['unpaid', 'timedOut', 'cancelled']

function rowOf({ db, now }: Seed, sample: SampleOrder, index: number): Omit<StoreOrderRow, 'id'> {
  const { buyer, state, hours, rest = 0, remark = '', marks, vouchers = 0, number } = sample
  const [user, store] = [personNamed(db, buyer), storeNamed(db, sample.store)]
  const address = addressesOf(db, user)[0] ?? addressesOf(db, personNamed(db, '林小满'))[0]!
  const [time, lines] = [now - hours * hour, linesFor(db, sample)]
  const pieces = lines.reduce((sum, { quantity }) => sum + quantity, 0)
  const postage = freightFor(templateOf(db, store), address.provinceCode, pieces)
  const total = costOf(lines) + postage
  return {
    orderNo: tradeNumber(time, firstId + index),
    userId: user.id,
    storeId: store.id,
    time,
    remark,
    lines,
    postage,
    status: storeOrderState[state],
    paymentType: store.paymentType!,
    discount: 0,
    hiddenFrom: [],
    ...addressCopy(address),
    provinceCode: address.provinceCode,
    receivePerson: user.name,
    receivePhone: user.phone || address.phone,
    payments: neverPaid.includes(state) ? [] : [{ amount: total - toFen(rest), paidAt: time + 60_000 }],
    marks: readMarks(marks),
    vouchers: Array.from({ length: vouchers }, () => pictureAddress('voucher-01.webp')),
    logisticsNo: number,
    logisticsCompany: number?.slice(0, 2),
    tracking: number ? stops.map((context, step) => ({ time: time + (10 + step * 8) * hour, context })).reverse() : [],
    finishedAt: state === 'done' ? time + 5 * day : undefined,
  }
}

export function sampleStoreOrders(seed: Seed) {
  return samples.map((sample, index) => rowOf(seed, sample, index))
}

export function sampleTransfers({ db, now }: Seed): Omit<StoreTransferRow, 'id'>[] {
  return samples.flatMap(({ buyer, hours, transfer }, index) =>
    transfer
      ? {
          orderId: firstId + index,
          status: storeTransferState[transfer],
          time: now - (hours * hour) / 2,
          // Whoever accepted one is its buyer by now.
          userId: personNamed(db, transfer === 'received' ? '木木不困' : buyer).id,
        }
      : [],
  )
}
