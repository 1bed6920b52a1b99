import type { GrouponOrder, GrouponOrderGoods } from '../../src/api/grouponOrder'
import type { GrouponOrderPay } from '../../src/api/grouponOrderPay'
import { getCodeLabel } from '../../src/utils/codeTable'
import { dispatchState, groupOrderState, memberRole, paymentKind } from '../../src/utils/codes'
import { isPublic } from '../commerce/marks'
import { costOf, type ProposedLine } from '../commerce/proposals'
import { hasUnchecked } from '../commerce/vouchers'
import type { Db, Town } from '../core'
import { dateTime } from '../core/time'
import { people, type Person } from '../world/people'
import { groupGoods } from './goods'
import { dispatchOf } from './dispatches'
import { findGroupBuy, roleIn } from './staff'
import { linesOf, nodesOf, type GroupOrderLine, type GroupOrderNode, type GroupOrderRow } from './orders'
import { settleGroupBuy } from './settleGroupBuy'
import { waitingTransfer } from './transfers'

const timeText = (moment: number | undefined) => (moment === undefined ? undefined : dateTime(moment))

/** Until it is asked for, a goods says how far it has come; on its way, where its parcel is. */
const notAskedFor = 6

/** What a goods is, before and after it has been ordered. */
export const goodsFields = (db: Db, line: Omit<ProposedLine, 'cartId'>) => ({
  goodsFilePath: line.filePath,
  goodsName: line.name,
  specName: line.specName,
  sku: line.specName,
  price: line.price / 100,
  quantity: line.quantity,
  goodsStatus: db(groupGoods).find(line.goodsId)?.goodsStatus,
})

function goodsRecord({ db }: Town, line: GroupOrderLine): GrouponOrderGoods {
  const parcel = dispatchOf(db, line)
  const isSent = parcel !== undefined && parcel.status !== dispatchState.unpaid
  return {
    ...goodsFields(db, line),
    id: line.id,
    gift: line.gift,
    deliveryStatus: isSent ? parcel.status : notAskedFor,
    status: isSent ? 1 : 0,
  }
}

const nodeRecord = ({
  id,
  type,
  status,
  amount,
  discount,
  couponId,
  paidAt,
  note,
}: GroupOrderNode): GrouponOrderPay => ({
  id,
  type,
  status,
  name: getCodeLabel('TransactionType', type),
  note,
  couponId,
  totalAmount: amount / 100,
  discounts: discount / 100,
  payTime: timeText(paidAt),
  payAmount: paidAt === undefined || type === paymentKind.refund ? 0 : (amount - discount) / 100,
})

/** An order as this reader may see it. Single orders bring their payments under another name than lists. */
export function orderRecord(
  town: Town,
  order: GroupOrderRow,
  reader: Person,
  nodesAs: 'grouponOrderPayDtos' | 'payParams' = 'grouponOrderPayDtos',
): GrouponOrder {
  const { db, clock } = town
  const groupBuy = settleGroupBuy(findGroupBuy(db, order.grouponId), clock.now())
  const buyer = db(people).find(order.userId)
  const lines = linesOf(db, order.id)
  const sold = lines.filter(({ gift }) => !gift)
  const seesAll = roleIn(db, groupBuy, reader).role !== memberRole.member
  return {
    id: order.id,
    orderNo: order.orderNo,
    type: order.type,
    status: order.status,
    paymentType: order.paymentType,
    grouponId: groupBuy.id,
    grouponName: groupBuy.title,
    grouponStatus: groupBuy.status,
    userId: order.userId,
    userName: buyer?.name ?? '',
    userProfile: buyer?.profilePictureUrl ?? '',
    goodsDtos: sold.map((line) => goodsRecord(town, line)),
    giftDtos: lines.filter(({ gift }) => gift).map((line) => goodsRecord(town, line)),
    quantity: sold.reduce((sum, { quantity }) => sum + quantity, 0),
    totalPrice: costOf(sold) / 100,
    remark: order.remark,
    additional: order.additional,
    markContent: JSON.stringify(order.marks.filter((mark) => seesAll || isPublic(mark))),
    payCertificatePic: JSON.stringify(order.vouchers),
    hasNewProof: hasUnchecked(order),
    // Not which transfer: whoever knows it can take the order.
    givenStatus: waitingTransfer(db, order.id) ? 1 : 0,
    createTime: dateTime(order.time),
    orderFinishTime: timeText(order.finishedAt),
    [nodesAs]: nodesOf(db, order.id).map(nodeRecord),
  } as unknown as GrouponOrder
}

export const isOver = ({ status }: GroupOrderRow) =>
  status === groupOrderState.timedOut || status === groupOrderState.cancelled || status === groupOrderState.done
