import type { BoothOrder } from '@/api/boothOrder'
import { collection, stallOrderState } from '@/utils/codes'
import { plainYuan, toFen } from '@/utils/money'

const { unpaid, toVerify, timedOut, cancelled, verified, done } = stallOrderState
const afterPayment: number[] = [toVerify, verified, done]
const beforeIt: number[] = [unpaid, timedOut, cancelled, done]

const sum = (name: string, yuan: number | null | undefined, isOpen = false) =>
  yuan == null ? [] : [{ name, amount: plainYuan(toFen(yuan)), isOpen }]

const due = ({ status, totalAmount }: BoothOrder) => sum('需付:', totalAmount, status === unpaid)
const paidSum = (order: BoothOrder) => (afterPayment.includes(order.status) ? sum('已付:', order.payAmount) : [])
const dueSum = (order: BoothOrder) => (beforeIt.includes(order.status) ? due(order) : [])
const received = (order: BoothOrder) => (afterPayment.includes(order.status) ? sum('实收:', order.totalAmount) : [])

/** The money beneath an order, in yuan, as each list tells it. */
export const allSums = (order: BoothOrder) => [...paidSum(order), ...dueSum(order), ...received(order)]
export const sellerSums = (order: BoothOrder) => [...dueSum(order), ...received(order)]
export const buyerSums = (order: BoothOrder) =>
  order.paymentType === collection.platform ? [...paidSum(order), ...dueSum(order)] : due(order)
