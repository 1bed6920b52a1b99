import { afterEach, beforeEach, expect, test } from 'vitest'
import type { DiscountCoupon } from '../../src/api/discountCoupon'
import type { SystemDiscountCoupon } from '../../src/api/systemDiscountCoupon'
import type { GrouponDeliveryOrder } from '../../src/api/grouponDeliveryOrder'
import { couponKind, groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import { coupons } from '../commerce/coupons'
import { dispatches } from '../groupBuy/dispatches'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { groupOrders, linesOf, nodesOf, paidFor } from '../groupBuy/orders'
import { boxedGroupBuy } from '../groupBuy/sampleBoxes'
import { scheduleSlots } from '../groupBuy/schedule/slots'
import { startServer, type RunningServer } from '../index'
import { articles } from '../posts/articles'
import { comments } from '../posts/comments'
import { call, payTrade } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const as = <Data>(name: string, path: string, body: object = {}) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)

test('a newcomer’s coupon is earned, given once, and worth what the server says', async () => {
  const newcomer = '柠檬不酸'
  for (const post of server.db(articles).filter(({ userId }) => userId === personNamed(server.db, newcomer).id)) {
    server.db(articles).remove(post.id)
  }
  const claim = (coupon: object) => as(newcomer, 'systemDiscountCoupon/getDiscountCoupon', coupon)
  const { data } = await as<SystemDiscountCoupon[]>(newcomer, 'systemDiscountCoupon/select')
  const [free, hotPost, invitations] = data
  const post = { title: '标题', content: '正文' }
  const { data: articleId } = await as<number>(newcomer, 'article/pubArticle', post)
  const { id: _, ...comment } = server.db(comments).all()[0]!
  for (let count = 0; count < 100; count++) {
    server.db(comments).add({ ...comment, articleId, userId: personNamed(server.db, newcomer).id, isHidden: false })
  }
  for (const unearned of [hotPost!, invitations!]) {
    expect(await claim({ ...unearned, getConditionNum: 0 })).toMatchObject({ message: '未达到领取条件' })
  }
  expect(await claim({ ...free, amount: 999 })).toMatchObject({ success: true })
  expect(await claim(free!)).toMatchObject({ success: false })
  const mine = await as<DiscountCoupon[]>(newcomer, 'discountCoupon/select', { orderBy: 0, used: false })
  expect(mine.data).toMatchObject([{ amount: free!.amount, used: false }])
})

test('a coupon is good for its owner from exactly its limit on, once, and shared when its order is divided', async () => {
  const { db, clock } = server
  const claim = (name: string) => as(name, 'systemDiscountCoupon/getDiscountCoupon', { id: 1 })
  for (const name of ['小鹿', '林小满']) expect(await claim(name)).toMatchObject({ success: true })
  const [others, own] = db(coupons).filter(({ activityCouponId }) => activityCouponId !== undefined)

  // Hers of a badge and a stand, as if she hadn't paid yet.
  const grouponId = groupBuyNamed(db, boxedGroupBuy).id
  const order = db(groupOrders).filter((row) => row.grouponId === grouponId && row.userId === own!.userId)[0]!
  const [node] = nodesOf(db, order.id)
  Object.assign(order, { status: groupOrderState.unpaid, time: clock.now() })
  Object.assign(node!, { status: paymentState.due })
  own!.limitAmount = node!.amount
  const pay = (couponId: number) => as<{ orderNo: string }>('林小满', 'grouponOrderPay/pay', { id: node!.id, couponId })
  expect((await pay(others!.id)).message).toBe('优惠券已失效')
  const trade = await pay(own!.id)
  expect(trade).toMatchObject({ success: true })
  expect((await payTrade(server, trade.data.orderNo)).data).toMatchObject({ amount: 19300 - 300, status: 'paid' })
  expect((await claim('林小满')).message).toBe('您已领取过该优惠券')

  const [set] = db(scheduleSlots).filter(({ lineId }) => lineId === linesOf(db, order.id)[0]!.id)
  await as('林小满', `grouponSortChart/undoSort/${set!.id}`)
  const part = db(groupOrders).all().at(-1)!
  const [back] = nodesOf(db, part.id).filter(({ type }) => type === paymentKind.refund)
  expect([back!.amount, paidFor(db, order)]).toEqual([8800 - 137, 10500 - 163])
})

test('a parcel that is called off gives its coupon back', async () => {
  const coupon = server.db(coupons).filter(({ type }) => type === couponKind.freight)[0]!
  const parcel = server.db(dispatches).filter(({ userId, status }) => userId === coupon.userId && !status)[0]!
  coupon.limitAmount = parcel.freight
  const { data } = await as<GrouponDeliveryOrder>('林小满', `grouponDeliveryOrder/getForUser/${parcel.id}`)
  await as('林小满', 'grouponDeliveryOrder/pay', { ...data, couponId: coupon.id })
  expect(coupon.orderId).toBe(parcel.id)
  await as('林小满', `grouponDeliveryOrder/cancel/${parcel.id}`)
  expect(coupon.orderId).toBeUndefined()
})

test('an invitation counts once, for whoever was named first, and never for oneself', async () => {
  const inviter = '柠檬不酸'
  const { data: inviteCode } = await as<string>(inviter, 'user/generateInviteCode')
  expect((await as<string>(inviter, 'user/generateInviteCode')).data).toBe(inviteCode)
  const enter = (name: string, code: string) => as(name, 'user/fillInInviteCode', { inviteCode: code })
  const invitedBy = async (name: string) => (await as<number>(name, 'systemDiscountCoupon/getInviteNumber')).data

  expect(await enter(inviter, inviteCode)).toMatchObject({ success: false })
  expect(await enter('纸飞机', inviteCode)).toMatchObject({ success: false }) // Has no phone number yet.
  expect(await enter('一颗豆', inviteCode.toLowerCase())).toMatchObject({ success: true })
  expect(await enter('一颗豆', personNamed(server.db, '林小满').myInviteCode!)).toMatchObject({ success: false })
  expect([await invitedBy(inviter), await invitedBy('林小满')]).toEqual([1, 0])
})
