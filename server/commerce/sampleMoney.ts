import { moneySource } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import type { Seed } from '../core'
import { personNamed } from '../world/people'
import { tradeNumber } from './payments'

const { dispatch, stallOrder, storeOrder } = moneySource

type Sample = [
  owner: string,
  hours: number,
  originType: (typeof moneySource)[keyof typeof moneySource],
  originId: number,
  yuan: number,
]

// Hours ago, and which record of the town.
const sales: Sample[] = [
  ['林小满', 620, stallOrder, 300001, 54],
  ['林小满', 500, stallOrder, 300002, 36],
  ['林小满', 330, dispatch, 500019, 487.2],
  ['林小满', 190, storeOrder, 400001, 116],
  ['林小满', 75, dispatch, 500020, 247.6],
  ['小鹿', 400, stallOrder, 300003, 0.1],
  ['小鹿', 210, stallOrder, 300004, 0.2],
]
const purchases: Sample[] = [
  ['林小满', 560, storeOrder, 400002, 58.1],
  ['林小满', 400, dispatch, 500007, 12.9],
  ['林小满', 140, dispatch, 500006, 8.1],
  ['林小满', 30, stallOrder, 300026, 25],
]

/** Numbers are as old as their orders: a store's money comes days later, once its buyer has confirmed the receipt. */
const underWay = 120

const numberOf = (originType: number, time: number, id: number) =>
  (originType === dispatch ? 'PF' : '') + tradeNumber(time, id)

const trades =
  (samples: Sample[], hoursBefore = 0) =>
  ({ db, now }: Seed) =>
    samples.map(([owner, hours, originType, originId, yuan]) => ({
      hours,
      originType,
      originId,
      amount: toFen(yuan),
      userId: personNamed(db, owner).id,
      originOrderNo: numberOf(
        originType,
        now - (hours + (originType === storeOrder ? hoursBefore : 0)) * 3600_000,
        originId,
      ),
    }))

export const sampleSales = trades(sales, underWay)
export const samplePurchases = trades(purchases)
