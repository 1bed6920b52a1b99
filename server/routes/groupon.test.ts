/*
 * Tests the group-buy routes over HTTP, from draft to closing, with the people and group-buys the
 * server starts with. The tests share one server and change its rows, so what one leaves behind is
 * there for the next. Requests go through as, which sends them in the name of a person; server.db
 * is used directly to set up states or to look at rows that the answers do not show.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Groupon } from '../../src/api/groupon'
import { chatGroups } from '../chat/chats'
import { goodsOf, specificationsOf } from '../commerce/catalogue'
import { newGoods } from '../commerce/goodsRules'
import { dateTime, readDateTime } from '../core/time'
import { groupCatalogue } from '../groupBuy/catalogue'
import { groupGifts, groupGoods } from '../groupBuy/goods'
import { groupBuyNamed, groupBuys } from '../groupBuy/groupBuys'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'
import { tagNamed } from '../world/tags'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

/**
 * Data defaults to number because creating and copying answer with the id of the new group-buy.
 */
const as = <Data = number>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
/**
 * Taken once, so at(1) gives the same text each time and can be compared with what a route
 * answers.
 */
const start = Date.now()
const at = (hours: number) => dateTime(start + hours * 3600_000)
/**
 * Enough for a draft to be created, but without a way to be paid, so publishing it as it stands is
 * refused.
 */
const form = { type: '0', title: '星海第五弹', files: ['/app/pictures/goods-02.webp'] }

test('a draft is published once, when nothing is missing', async () => {
  // The form itself is complete, so the refusal comes from the later check of who is creating.
  expect((await as('柠檬不酸', 'groupon/create', form)).message).toBe('请先完成实名认证')
  const { data: id } = await as('团长阿柚', 'groupon/create', form)
  // Saves a change and tries to publish. The changes add up on the same draft, so each call gets
  // past the last obstacle and meets the next one.
  const publish = async (change: object) => {
    await as('团长阿柚', 'groupon/update', { id, ...change })
    return (await as('团长阿柚', `groupon/publish/${id}`)).message
  }
  expect(await publish({})).toBe('请选择收款方式')
  expect(await publish({ paymentType: 0 })).toBe('请至少上传一张收款码')
  expect(await publish({ paymentType: 1, endTime: '2020-01-01 00:00:00' })).toBe('截团日期已过，请重新修改')
  expect(await publish({ endTime: null, payType: 1 })).toBe('请输入固定比例')
  // To others a draft does not exist, even by its id.
  expect((await as('林小满', `groupon/getOne/${id}`)).message).toBe('拼团不存在')

  // Counted before publishing, since the second call must not open another group chat.
  const chats = server.db(chatGroups).all().length
  expect(await publish({ payType: 0, groupChat: '1' })).toBe('发布成功')
  expect(await publish({ title: '星海第五弹徽章' })).toBe('发布成功')
  expect(server.db(chatGroups).all()).toHaveLength(chats + 1)
  const { data: published } = await as<Groupon>('林小满', `groupon/getOne/${id}`)
  // It opened at once, and what has opened keeps its time: editing pages send it back as they got it.
  expect(published).toMatchObject({ status: 1, role: 2, auths: '', startTime: expect.stringMatching(/^\d{4}-/) })
  expect(await as('团长阿柚', 'groupon/update', { id, startTime: published!.startTime })).toMatchObject({ code: 200 })
  // It was published with paymentType 1, so 0 is a real change and not the old value sent back.
  expect(await as('团长阿柚', 'groupon/update', { id, paymentType: 0 })).toMatchObject({
    message: '发布后不允许修改收款方式',
  })
})

test('a new group-buy is the first that is recommended and of its leader’s own, and as far as its pieces are sold', async () => {
  const { data: id } = await as('团长阿柚', 'groupon/create', form)
  // Of 8 + 2 = 10 pieces 2 are sold, which is the 20 percent expected below.
  const row = { shopId: id, categoryId: 1, price: 100, residue: 8, sold: 2, status: 1, name: '徽章' }
  server.db(groupGoods).add(newGoods([], row))
  await as('团长阿柚', 'groupon/update', { id, paymentType: 1 })
  await as('团长阿柚', `groupon/publish/${id}`)
  // sortType 2 puts the latest opening first, and this group-buy was published last.
  const { data: rows } = await as<Groupon[]>('林小满', 'groupon/select', { sortType: 2, status: 1, page: 1, size: 10 })
  expect(rows[0]).toMatchObject({ id, purchasedQuantity: 20 })
  expect((await as<Groupon>('林小满', `groupon/getOne/${id}`)).data.purchasedQuantity).toBe(20)
  // With selectType 1 the list holds what the caller runs. No sortType is sent, so the newest row
  // leads.
  const { data: own } = await as<Groupon[]>('团长阿柚', 'groupon/select', { selectType: 1, page: 1, size: 10 })
  expect(own[0]).toMatchObject({ id })
})

test('a copy leaves out times that are over: its form would refuse them', async () => {
  const old = groupBuyNamed(server.db, '夏日祭浴衣立牌')
  // Gives the old group-buy an opening and a closing, in hours from start, and returns the two
  // times its copy ends up with.
  const copied = async (startTime: number, endTime: number) => {
    Object.assign(old, { startTime: readDateTime(at(startTime)), endTime: readDateTime(at(endTime)) })
    const { data: id } = await as('团长阿柚', `groupon/copy/${old.id}`)
    const { data: copy } = await as<Groupon>('团长阿柚', `groupon/getOne/${id}`)
    return [copy.startTime, copy.endTime]
  }
  expect(await copied(1, 9)).toEqual([at(1), at(9)])
  // The closing is still nine hours ahead, yet it goes too: an opening that has passed clears
  // both.
  expect(await copied(-1, 9)).toEqual([null, null])
  expect(await copied(-9, -1)).toEqual([null, null])
})

test('clearing the opening of a group-buy that waits opens it now', async () => {
  // The opening is an hour ahead, so after publishing the group-buy waits.
  const { data: id } = await as('团长阿柚', 'groupon/create', { ...form, paymentType: 1, startTime: at(1) })
  await as('团长阿柚', `groupon/publish/${id}`)
  await as('团长阿柚', 'groupon/update', { id, startTime: null })
  const { data: opened } = await as<Groupon>('团长阿柚', `groupon/getOne/${id}`)
  expect(opened).toMatchObject({ status: 1, startTime: expect.stringMatching(/^\d{4}-/) })
})

test('every tag that is offered as a filter finds a group-buy that takes orders', async () => {
  const closed = groupBuyNamed(server.db, '夏日祭浴衣立牌')
  // Leaves a closed group-buy with this one tag. If closed ones counted for the filter, the tag
  // could be offered while the search below finds nothing that is open.
  Object.assign(closed, { tagIds: [tagNamed(server.db, '抽奖').id], endTime: server.clock.now() - 1 })
  const { data: offered } = await as<{ id: number }[]>('林小满', 'tag/selectForGroupon', { size: 99 })
  // Keeps the loop from passing merely because it had nothing to go through.
  expect(offered.length).toBeGreaterThan(2)
  for (const { id: tagId } of offered) {
    const { data: found } = await as<Groupon[]>('林小满', 'groupon/select', { tagId, status: 1 })
    expect(found.length, String(tagId)).toBeGreaterThan(0)
  }
})

test('a group-buy whose time has run out says so, and one that is off the shelf can be given more', async () => {
  const { data: id } = await as('团长阿柚', 'groupon/create', { ...form, paymentType: 1 })
  await as('团长阿柚', `groupon/publish/${id}`)
  // This is the stored row itself, so it can be given an end in the past, and its status read
  // later without another request.
  const row = server.db(groupBuys).find(id)!
  const said = async (path: string, body?: object) => (await as('团长阿柚', `groupon/${path}`, body)).message
  // Taken down first: the time then runs out while the group-buy is off the shelf.
  await said(`suspendGroupon/${id}`)
  row.endTime = server.clock.now() - 1
  expect(await said(`startGroupon/${id}`)).toBe('截团日期已过，请重新修改')
  // A new closing is accepted while it is off the shelf, and only this makes the next start
  // succeed.
  expect(await said('update', { id, endTime: at(1) })).toBe('保存成功')
  expect([await said(`startGroupon/${id}`), row.status]).toEqual(['上架成功', 1])

  server.clock.move(60_000)
  await said(`endGroupon/${id}`)
  expect(await said('update', { id, endTime: at(2) })).toBe('拼团已截团')
  const { data: read } = await as<Groupon>('团长阿柚', `groupon/getOne/${id}`)
  // The closing goes back exactly as it was read, which does not count as a change, so the title
  // can still be saved. One line up, a different time was refused.
  expect(await said('update', { id, title: '星海第七弹', endTime: read.endTime })).toBe('保存成功')
})

test('a copy sells the same and shares nothing with the old one', async () => {
  const old = groupBuyNamed(server.db, '星海第三弹徽章拼团')
  const soldOut = goodsOf(server.db, groupCatalogue, old.id)[0]!
  // Sold out, with 40 pieces sold. The copy has to offer all of them again: 0 + 40 = 40 left, none
  // sold, and the status back at 0.
  Object.assign(soldOut, { residue: 0, sold: 40, goodsStatus: 3 })
  const kinds = (grouponId: number) =>
    goodsOf(server.db, groupCatalogue, grouponId).flatMap((row) => specificationsOf(server.db, groupCatalogue, row.id))
  // The same rule one level down: 2 + 5 = 7 pieces of this kind are left in the copy.
  Object.assign(kinds(old.id)[0]!, { residue: 2, sold: 5 })
  const { data: id } = await as('团长阿柚', `groupon/copy/${old.id}`)
  const [before, after] = [old.id, id].map((one) => goodsOf(server.db, groupCatalogue, one))
  expect(after!.map(({ name }) => name)).toEqual(before!.map(({ name }) => name))
  expect(after![0]).toMatchObject({ residue: 40, sold: 0, goodsStatus: 0 })
  expect(kinds(id)[0]).toMatchObject({ residue: 7, sold: 0 })
  // Goods can point at other goods. In the copy that pointer must lead to its own goods, or it
  // would still hang on the old group-buy.
  expect(server.db(groupGoods).find(after!.find(({ boundTo }) => boundTo)!.boundTo)).toMatchObject({ shopId: id })
  const gift = server.db(groupGifts).filter((row) => row.shopId === id)[0]!
  // The gift row also names goods, and these must be the copy's own as well.
  expect(server.db(groupGoods).find(gift.goodsId)).toMatchObject({ shopId: id, gift: 1 })
  expect(server.db(groupBuys).find(id)).toMatchObject({ published: false, groupChatId: undefined })
  // The settings page may have been opened before there was a gift.
  await as('团长阿柚', 'groupon/update', { id, giftType: 0 })
  expect((await as<Groupon>('团长阿柚', `groupon/getOne/${id}`)).data.giftType).toBe(1)
})

test('who helps with the settings leaves a draft alone: whom its buyers will pay is its leader’s to say', async () => {
  const { data: id } = await as('团长阿柚', 'groupon/create', form)
  const userId = personNamed(server.db, '小鹿').id
  // The right numbered 0 covers the settings, as the last step shows: the same helper can save
  // there once the group-buy is published.
  await as('团长阿柚', 'grouponPreemption/add', { grouponId: id, userId, role: 0, auths: [0] })
  const update = (change: object) => as('小鹿', 'groupon/update', { id, ...change })
  // Tried with payment codes, the fields that decide where the buyers' money goes.
  expect((await update({ paymentType: 0, payTypeOne: '/mine.webp' })).message).toBe('无操作权限')
  await as('团长阿柚', 'groupon/update', { id, paymentType: 1 })
  await as('团长阿柚', `groupon/publish/${id}`)
  expect((await update({ title: '星海第六弹' })).message).toBe('保存成功')
})

test('admins are three, hand out only rights they hold, and lose them at once', async () => {
  const { id } = groupBuyNamed(server.db, '夏日祭浴衣立牌')
  const add = (by: string, name: string, auths: number[]) => {
    const userId = personNamed(server.db, name).id
    return as(by, 'grouponPreemption/add', { grouponId: id, userId, role: 0, auths })
  }
  await add('团长阿柚', '小鹿', [0])
  // Lists tell who may only help: copying a group-buy is its leader's business.
  const { data: helped } = await as<Groupon[]>('小鹿', 'groupon/select', { selectType: 1 })
  expect(helped.find((row) => row.id === id)).toMatchObject({ role: 1 })
  // The helper holds only right 0, so passing on right 1 fails, while passing on 0 in the next
  // line works.
  expect((await add('小鹿', '阿圆', [1])).message).toBe('无操作权限')
  await add('小鹿', '阿圆', [0])
  // Fills the third place: an admin without any rights counts as well.
  await add('团长阿柚', '七七同学', [])
  expect((await add('团长阿柚', '小明明', [0])).message).toBe('管理员数量不能超过3个')
  // All three places are taken by now, but somebody who is already an admin is told that and not
  // that the list is full.
  expect((await add('团长阿柚', '小鹿', [1])).message).toBe('请勿重复添加')
  await as('草莓收音机', 'userOperate/blacklist', { userId: personNamed(server.db, '团长阿柚').id })
  // The list is still full here, so this shows that the blacklist is asked before the number of
  // admins.
  expect((await add('团长阿柚', '草莓收音机', [])).message).toBe('由于对方设置，无法添加')

  const { data } = await as<{ id: number }[]>('团长阿柚', 'grouponPreemption/select', { grouponId: id, role: 0 })
  // The last check relies on the first row being that of the helper added first.
  await as('团长阿柚', `grouponPreemption/delete/${data[0]!.id}`)
  expect((await as('小鹿', 'groupon/update', { id, title: '改名' })).message).toBe('无操作权限')
})
