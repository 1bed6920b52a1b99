import { afterEach, beforeEach, expect, test } from 'vitest'
import type { DiscountCoupon } from '../../src/api/discountCoupon'
import type { SystemDiscountCoupon } from '../../src/api/systemDiscountCoupon'
import { startServer, type RunningServer } from '../index'
import { articles } from '../posts/articles'
import { comments } from '../posts/comments'
import { call } from '../testing'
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
