import type { BoothOrder } from '@/api/boothOrder'
import type { OrderButton } from '@/commerce/orders/orderStep'
import { stallKind, stallOrderState } from '@/utils/codes'

type Acts<Name extends string> = Record<Name, () => unknown>
type BuyerAct = '取消订单' | '继续支付' | '核销码' | '确认收货' | '删除订单'
type SellerAct = '取消订单' | '提醒支付' | '过号' | '叫号' | '核销' | '提醒收货' | '删除订单'

const { unpaid, toVerify, verified } = stallOrderState

/** The last one is what most come for; nobody comes to delete. */
const toButtons = <Name extends string>(names: readonly Name[], acts: Acts<Name>): OrderButton[] =>
  names.map((text, index) => ({
    text,
    main: text !== '删除订单' && index === names.length - 1,
    act: () => acts[text](),
  }))

/** What its buyer can do with an order now. */
export function buyerButtons({ status }: BoothOrder, acts: Acts<BuyerAct>) {
  const names: Record<number, BuyerAct[]> = {
    [unpaid]: ['取消订单', '继续支付'],
    [toVerify]: ['核销码'],
    [verified]: ['确认收货'],
  }
  return toButtons(names[status] ?? ['删除订单'], acts)
}

/** What who runs the stall can do. Numbers are called where people stand in a line. */
export function sellerButtons({ status, boothType }: BoothOrder, acts: Acts<SellerAct>) {
  const names: Record<number, SellerAct[]> = {
    [unpaid]: ['取消订单', '提醒支付'],
    [toVerify]: boothType === stallKind.queue ? ['取消订单', '过号', '叫号', '核销'] : ['取消订单', '核销'],
    [verified]: ['提醒收货'],
  }
  return toButtons(names[status] ?? ['删除订单'], acts)
}
