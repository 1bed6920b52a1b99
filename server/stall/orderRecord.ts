import type { BoothOrder } from '../../src/api/boothOrder'
import { memberRole } from '../../src/utils/codes'
import { isPublic } from '../commerce/marks'
import { hasUnchecked } from '../commerce/vouchers'
import type { Db } from '../core'
import { dateTime } from '../core/time'
import { people, type Person } from '../world/people'
import { stallGoods } from './goods'
import { costOfOrder, dueFor, type StallOrderRow } from './orders'
import { turnOf } from './queue'
import { findStall, roleIn } from './staff'

const timeText = (moment: number | undefined) => (moment === undefined ? null : dateTime(moment))

/** An order as this reader may see it: what its sellers note for each other is not for its buyer. */
export function orderRecord(db: Db, order: StallOrderRow, reader: Person): BoothOrder {
  const { id, orderNo, serialNo, status, payStatus, paymentType, remark, lines, discount, paidAt } = order
  const stall = findStall(db, order.stallId)
  const buyer = db(people).find(order.userId)
  const runsStall = roleIn(db, stall, reader).role !== memberRole.member
  return {
    id,
    orderNo,
    serialNo,
    status,
    payStatus,
    paymentType,
    remark,
    boothId: stall.id,
    boothName: stall.title,
    boothStatus: stall.status,
    boothType: stall.type,
    userId: order.userId,
    userName: buyer?.name ?? '',
    uerProfile: buyer?.profilePictureUrl ?? '',
    quantity: lines.reduce((sum, { quantity }) => sum + quantity, 0),
    totalAmount: costOfOrder(order) / 100,
    couponId: order.couponId ?? null,
    couponAmount: discount / 100,
    payAmount: paidAt === undefined ? null : dueFor(order) / 100,
    markContent: JSON.stringify(order.marks.filter((mark) => runsStall || isPublic(mark))),
    payCertificatePic: JSON.stringify(order.vouchers),
    hasNewProof: hasUnchecked(order),
    createTime: dateTime(order.time),
    queueOrderTime: timeText(turnOf(db, stall, id)),
    verifyTime: timeText(order.verifiedAt),
    finishTime: timeText(order.finishedAt),
    trasactionNo: paidAt === undefined ? null : `T${orderNo}`,
    boothOrderGoodsDto: lines.map((line, index) => ({
      id: id * 100 + index,
      goodsName: line.name,
      specName: line.specName,
      goodsFilePath: line.filePath,
      price: line.price / 100,
      quantity: line.quantity,
      gift: line.gift,
      goodsStatus: db(stallGoods).find(line.goodsId)?.goodsStatus ?? 0,
    })),
  }
}
