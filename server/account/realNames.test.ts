/*
 * Follows identity checks through the server's own requests. A face check starts with
 * `initFaceVerify`, whose answer is the id by which it is later passed or ended; photos go in by
 * `specialVerify` and are settled by time alone. `state` reads the status and the real-name mark
 * as a pair: status 0 is untouched, 1 under way, 2 verified and 3 failed. Photos are settled when
 * the person is read, so the order of reads matters.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { people, personNamed } from '../world/people'
import { realNames } from './realNames'

const minute = 60_000
const certificate = { realName: '阿不都•热合曼', idCard: '11010519491231002X', certifyType: 0 }
const photos = ['/app/files/front.png', '/app/files/back.png']
const card = { realName: '林一', idCard: 'A1234563', certifyType: 2, certifyPic: JSON.stringify(photos) }

let server: RunningServer
let id: number
let other: number
beforeEach(async () => {
  server = await startServer({ quiet: true })
  id = personNamed(server.db, '柠檬不酸').id
  other = personNamed(server.db, '夜航船').id
})
afterEach(() => server.close())

/**
 * The default for `as` is worked out at each call, so it is the id that `beforeEach` has just
 * found.
 */
const send = (action: string, body: object = {}, as = id) => call<string>(server, `userReal/${action}`, body, as)
const pass = (certifyId: string) => call(server, 'dev/faceCheck', { certifyId })
const state = async (as = id) => {
  const { data } = await call(server, 'user/getUserInfo', {}, as)
  return [data.certifyStatus, data.isRealName]
}

it('knows somebody only once the face check says so, and never forgets them', async () => {
  const { data: certifyId } = await send('initFaceVerify', certificate)
  expect(await state()).toEqual([1, false])
  // The dot in the name was sent as a different character; `readName` brings it to one form before
  // it is stored.
  expect(server.db(realNames).find(id)?.realName).toBe('阿不都·热合曼')
  expect(await send('faceVerifyFail', { certifyId })).toMatchObject({ success: true })
  expect(await state()).toEqual([3, false])

  const { data: second } = await send('initFaceVerify', certificate)
  // The second check has replaced the first in the person's single row, so a late failure of the
  // first can't end it.
  expect(await send('faceVerifyFail', { certifyId })).toMatchObject({ success: false })
  await pass(second)
  // Once verified, a failure is accepted but changes nothing, with or without an id:
  // `endFaceCheck` returns before it looks at either.
  await send('faceVerifyFail', { certifyId: second })
  await send('faceVerifyFail')
  expect(await state()).toEqual([2, true])
  expect(await send('initFaceVerify', certificate)).toMatchObject({ success: false })
})

it('looks at photos for two minutes, whatever is tapped meanwhile, and takes nobody’s certificate before', async () => {
  await send('specialVerify', card)
  // The same card may be sent by two accounts, since only a verified one holds a certificate.
  expect(await send('specialVerify', card, other)).toMatchObject({ success: true })
  for (const answer of [await send('faceVerifyFail'), await send('initFaceVerify', certificate)]) {
    expect(answer).toMatchObject({ success: false, message: '认证审核中，请耐心等待' })
  }
  // One second short of the review time nothing is settled, though the real-name mark is already
  // set while photos wait. The next second makes it exactly two minutes, which is enough.
  server.clock.move(2 * minute - 1000)
  expect(await state()).toEqual([1, true])
  server.clock.move(1000)
  // Read first, this person gets the certificate; the other is settled afterwards, finds it taken
  // and fails. Swapping the two reads would swap the results.
  expect(await state()).toEqual([2, true])
  expect(await state(other)).toEqual([3, false])
})

it('ties a certificate to one account, also when two check it at once', async () => {
  const { data: mine } = await send('initFaceVerify', certificate)
  const { data: theirs } = await send('initFaceVerify', certificate, other)
  await pass(mine)
  // Both checks could start because neither account was verified. `approve` tests for a holder
  // once more, so the second pass ends as a failure.
  await pass(theirs)
  expect([await state(), await state(other)]).toEqual([
    [2, true],
    [3, false],
  ])
  expect(await send('initFaceVerify', certificate, other)).toMatchObject({ message: '该证件已绑定其他账号' })
})

it('lets somebody collect money by own codes from their 18th birthday on, also when known before', async () => {
  // One minute before the 18th birthday in Beijing. `isAdult` subtracts dates written as numbers:
  // 20330531 - 20150601 = 179930, below 180000; a minute later 20330601 gives exactly 180000.
  server.clock.move(Date.parse('2033-05-31T23:59:00+08:00') - server.clock.now())
  await pass((await send('initFaceVerify', { ...certificate, idCard: '110105201506010024' })).data)
  const stall = { title: '贴纸', files: ['/app/files/1.png'], paymentType: 0, payTypeOne: '/app/files/code.png' }
  const { data: stallId } = await call(server, 'booth/add', stall, id)
  const publish = async () => (await call(server, `booth/publish/${stallId}/1`, {}, id)).message
  expect(await publish()).toBe('未成年人不能使用个人收款')
  // No new check is made: the age is worked out again from the stored number.
  server.clock.move(minute)
  expect(await publish()).toBe('发布成功')
})

it('tests everything again', async () => {
  // In turn: a wrong check digit, a digit in the name, a type that needs photos sent without them,
  // and a type that is not accepted.
  for (const wrong of [{ idCard: '110105194912310021' }, { realName: '林1' }, { certifyType: 2 }, { certifyType: 9 }]) {
    expect(await send('initFaceVerify', { ...certificate, ...wrong })).toMatchObject({ success: false })
  }
  for (const certifyPic of ['[]', JSON.stringify([photos[0], '']), 'x']) {
    expect(await send('specialVerify', { ...card, certifyPic })).toMatchObject({ success: false })
  }
  expect(await send('specialVerify', { ...card, certifyType: 0 })).toMatchObject({ success: false })
  // `beginCheck` writes only after all its tests, so none of these refusals leaves a trace.
  expect(await state()).toEqual([0, false])
})

it('tells nobody else who somebody is', async () => {
  await send('specialVerify', card)
  const seen = JSON.stringify(await call(server, `user/getOtherUserInfo/${id}`, undefined, other))
  // Field names are looked for as well as values, so even an empty field would be noticed.
  for (const secret of ['林一', 'A1234563', 'front.png', 'certify', 'isRealName', 'adult'])
    expect(seen).not.toContain(secret)
  expect(JSON.stringify(server.db(people).find(id))).not.toContain('A1234563')
})
