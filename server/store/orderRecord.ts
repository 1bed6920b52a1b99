import type {
  PersonalStoreOrder,
  PersonalStoreOrderGoods,
  PersonalStoreOrderPay,
} from '../../src/api/personalStoreOrder'
import { storeRole, storeState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { carrierName } from '../commerce/carriers'
import { isPublic } from '../commerce/marks'
import { costOf, type ProposedLine } from '../commerce/proposals'
import type { Receiver } from '../commerce/receiver'
import { hasUnchecked } from '../commerce/vouchers'
import type { Db } from '../core'
import { dateTime } from '../core/time'
import { people, type Person } from '../world/people'
import { storeRoleOf } from './staff'
import { isLive, paidOf, restOf, totalOf, type StoreOrderRow } from './orders'
import { stores } from './stores'
import { openTransferOf } from './transfers'

/** Old orders outlive a store that its owner has deleted. */
export function storeOf(db: Db, id: number) {
  const { name: storeName, status: storeStatus } = db(stores).find(id) ?? {
    name: '已删除的店铺',
    status: storeState.ended,
  }
  return { storeId: id, storeName, storeStatus }
}

type Line = Pick<ProposedLine, 'filePath' | 'name' | 'specName' | 'price' | 'quantity'>

export const goodsFields = (lines: Line[]) => ({
  quantity: lines.reduce((sum, { quantity }) => sum + quantity, 0),
  goodsAmount: costOf(lines) / 100,
  orderGoods: lines.map(({ filePath, name, specName, price, quantity }, index): PersonalStoreOrderGoods => ({
    id: index + 1,
    filePath,
    goodsName: name,
    specName,
    price: price / 100,
    quantity,
  })),
})

export const receiverFields = (receiver: Receiver) => ({
  addressId: receiver.addressId,
  receivePerson: receiver.receivePerson,
  receivePhone: receiver.receivePhone,
  receiveAddress: receiver.receiveAddress,
  receiveAddressDetail: receiver.receiveAddressDetail,
})

const unpaidNode = (amount: Fen) => ({ status: 1, totalAmount: amount / 100, payAmount: null, payTime: null })

/** What has been paid, and what is still to come. An order that came to nothing tells what it would have cost. */
function paymentNodes(order: StoreOrderRow): PersonalStoreOrderPay[] {
  const rest = isLive(order) || !paidOf(order) ? restOf(order) : 0
  const paid = order.payments
    .filter(({ amount }) => amount > 0)
    .map(({ amount, paidAt }) => ({
      status: 2,
      payAmount: amount / 100,
      totalAmount: amount / 100,
      payTime: dateTime(paidAt),
    }))
  return [...paid, ...(rest ? [unpaidNode(rest)] : [])].map((node, index) => ({
    id: `${order.id}-${index + 1}`,
    name: index ? '尾款' : '全款',
    ...node,
  }))
}

export const trackingOf = ({ tracking }: Pick<StoreOrderRow, 'tracking'>) =>
  tracking.map(({ time, context }) => ({ time: dateTime(time), context }))

/** An order as this reader may see it. */
export function storeOrderRecord(db: Db, order: StoreOrderRow, reader: Person): PersonalStoreOrder {
  const store = db(stores).find(order.storeId)
  const isStaff = store !== undefined && storeRoleOf(db, store, reader) !== storeRole.buyer
  const buyer = db(people).find(order.userId)
  const nodes = paymentNodes(order)
  return {
    id: order.id,
    orderNo: order.orderNo,
    status: order.status,
    paymentType: order.paymentType,
    ...storeOf(db, order.storeId),
    userId: order.userId,
    userName: buyer?.name ?? '',
    userNickname: buyer?.name ?? '',
    userProfile: buyer?.profilePictureUrl ?? '',
    ...goodsFields(order.lines),
    postageAmount: order.postage / 100,
    totalAmount: totalOf(order) / 100,
    couponId: order.couponId ?? null,
    couponAmount: order.discount / 100,
    remark: order.remark,
    markContent: JSON.stringify(order.marks.filter((mark) => isStaff || isPublic(mark))),
    payCertificatePic: JSON.stringify(order.vouchers),
    hasNewProof: hasUnchecked(order),
    orderPays: nodes,
    grouponOrderPayDtos: nodes,
    ...receiverFields(order),
    logisticsNo: order.logisticsNo,
    logisticsCompany: order.logisticsCompany,
    logisticsCompanyName: carrierName(order.logisticsCompany),
    logisticsInfoDto: trackingOf(order),
    createTime: dateTime(order.time),
    orderFinishTime: order.finishedAt === undefined ? null : dateTime(order.finishedAt),
    // Whoever knows the record can take the order.
    tranferRecordId: order.userId === reader.id ? openTransferOf(db, order.id)?.id : undefined,
  }
}

/** What an order says of its buyer, their parcel and their coupon. */
const nothingPrivate = {
  receivePerson: '',
  receivePhone: '',
  receiveAddress: '',
  receiveAddressDetail: '',
  provinceCode: '',
  addressId: undefined,
  logisticsNo: undefined,
  logisticsCompany: undefined,
  tracking: [],
  vouchers: [],
  discount: 0,
  couponId: undefined,
}

/**
 * The same for whoever got the card of a hand-over. What is private stays with its buyer, and so does the coupon: the
 * new one pays the whole sum.
 */
export function offeredRecord(db: Db, order: StoreOrderRow, reader: Person): PersonalStoreOrder {
  const payments = order.payments.slice(0, 1).map((payment) => ({ ...payment, amount: totalOf(order) }))
  const marks = order.marks.filter(isPublic)
  return storeOrderRecord(db, { ...order, ...nothingPrivate, payments, marks }, reader)
}
