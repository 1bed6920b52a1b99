import type { DispatchGroup, GrouponDeliveryOrder } from '../../src/api/grouponDeliveryOrder'
import type { PendingDelivery, StockedOrder } from '../../src/api/grouponPendingDelivery'
import { carrierName } from '../commerce/carriers'
import type { Db, Town } from '../core'
import { dateTime } from '../core/time'
import { people } from '../world/people'
import { storageFeeOf, type Draft } from './dispatchDraft'
import { costOfDispatch, type DispatchRow } from './dispatches'
import { linesIn, orderOf } from './parcelGoods'
import { findGroupBuy } from './staff'
import type { GroupOrderLine } from './orders'
import { settleGroupBuy } from './settleGroupBuy'
import { storageOf, type StockedGoods } from './stockpile'

const timeText = (moment: number | undefined) => (moment === undefined ? null : dateTime(moment))

function keptRecord(town: Town, line: GroupOrderLine): PendingDelivery {
  const { type, days, late, fee } = storageOf(town, line, orderOf(town.db, line))
  return {
    id: line.id,
    goodsFilePath: line.filePath,
    goodsName: line.name,
    specName: line.specName,
    goodsPrice: line.price / 100,
    quantity: line.quantity,
    gift: line.gift,
    stockpileType: type,
    stockpileDays: days,
    overStockpileDays: late,
    stockpileAmount: fee / 100,
  }
}

/** A group-buy as it stands by now. */
export function standingOf({ db, clock }: Town, grouponId: number) {
  const { title, status } = settleGroupBuy(findGroupBuy(db, grouponId), clock.now())
  return { grouponName: title, grouponStatus: status }
}

export const stockedRecord = (town: Town, { order, lines }: StockedGoods): StockedOrder => ({
  id: order.id,
  orderId: order.id,
  orderNo: order.orderNo,
  ...standingOf(town, order.grouponId),
  pendingDeliveryDto: lines.map((line) => keptRecord(town, line)),
})

function groupsOf(town: Town, lines: GroupOrderLine[]): DispatchGroup[] {
  const idOf = (line: GroupOrderLine) => orderOf(town.db, line).grouponId
  return [...new Set(lines.map(idOf))].map((grouponId) => ({
    id: grouponId,
    grouponId,
    ...standingOf(town, grouponId),
    pendingDeliveryDto: lines.filter((line) => idOf(line) === grouponId).map((line) => keptRecord(town, line)),
  }))
}

const moneyOf = ({ freight, storageFee, discount }: Pick<DispatchRow, 'freight' | 'storageFee' | 'discount'>) => ({
  freightAmount: freight / 100,
  stockpileAmount: storageFee / 100,
  couponAmount: discount / 100,
  totalAmount: (freight + storageFee) / 100,
})

const addressOf = ({
  addressId,
  receivePerson,
  receivePhone,
  receiveAddress,
  receiveAddressDetail,
}: DispatchRow | Draft) => ({
  addressId,
  receivePerson,
  receivePhone,
  receiveAddress,
  receiveAddressDetail,
})

export const draftRecord = (town: Town, draft: Draft): GrouponDeliveryOrder => ({
  payStatus: draft.payStatus,
  paymentType: draft.paymentType,
  groupDtoList: groupsOf(town, draft.lines),
  ...addressOf(draft),
  ...moneyOf(draft),
})

export const trackingRecord = ({ tracking }: Pick<DispatchRow, 'tracking'>) =>
  tracking.map(({ time, context }) => ({ time: dateTime(time), context }))

const personOf = (db: Db, id: number) => db(people).find(id)

export function dispatchRecord(town: Town, dispatch: DispatchRow): GrouponDeliveryOrder {
  const [owner, user] = [personOf(town.db, dispatch.ownerId), personOf(town.db, dispatch.userId)]
  return {
    id: dispatch.id,
    deliveryNo: dispatch.deliveryNo,
    deliveryStatus: dispatch.status,
    payStatus: dispatch.payStatus,
    paymentType: dispatch.paymentType,
    couponId: dispatch.couponId,
    groupDtoList: groupsOf(town, linesIn(town.db, dispatch)),
    ...addressOf(dispatch),
    ...moneyOf({ ...dispatch, storageFee: storageFeeOf(town, dispatch) }),
    // Whoever has paid reads it, also after the money went back.
    paidAmount: dispatch.paidAt === undefined ? 0 : costOfDispatch(dispatch) / 100,
    payCertificatePic: JSON.stringify(dispatch.vouchers),
    logisticsNo: dispatch.logisticsNo,
    logisticsCompany: dispatch.logisticsCompany,
    logisticsCompanyName: carrierName(dispatch.logisticsCompany),
    logisticsInfoDto: trackingRecord(dispatch),
    createTime: dateTime(dispatch.time),
    payTime: timeText(dispatch.paidAt),
    shipTime: timeText(dispatch.shippedAt),
    ownerName: owner?.name,
    ownerProfile: owner?.profilePictureUrl,
    userName: user?.name,
    userProfilePictureUrl: user?.profilePictureUrl,
  }
}
