import { afterEach, beforeEach, expect, test } from 'vitest'
import type { SignInReward } from '../../src/api/signInReward'
import type { SignUserRecord } from '../../src/api/signUserRecord'
import { addresses } from '../account/addresses'
import { rewardClaims } from '../account/checkInRewards'
import { signCards } from '../account/checkIns'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'

const who = '七七同学'
let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const as = <Data = unknown>(path: string, body: object = {}) =>
  call<Data>(server, path, { signId: 1, ...body }, personNamed(server.db, who).id)
const month = async () => (await as<SignUserRecord>('signUserRecord/getOne/1')).data
/** A day and hour in Beijing, of a month that the samples don't reach. */
const goTo = (time: string) => server.clock.move(Date.parse(`2031-03-${time}:00+08:00`) - server.clock.now())
const sign = (time: string) => {
  goTo(time)
  return as('signUserRecord/sign')
}

test('a streak runs by Beijing days within its month, and stands while today is still open', async () => {
  await sign('01T00:00')
  await sign('02T23:59')
  expect(await sign('03T00:00')).toMatchObject({ success: true })
  expect(await sign('03T23:59')).toMatchObject({ success: false })
  expect(await month()).toMatchObject({ isSign: true, continuousDays: 3, signDay: `111${'0'.repeat(28)}` })
  goTo('04T08:00')
  expect(await month()).toMatchObject({ isSign: false, continuousDays: 3 })
  goTo('05T08:00')
  expect(await month()).toMatchObject({ continuousDays: 0 })
  await sign('31T12:00')
  server.clock.move(24 * 3600_000)
  expect(await month()).toMatchObject({ continuousDays: 0, signDay: '0'.repeat(30) })
})

test('a card makes up for one missed day of this month, and a refusal costs none', async () => {
  const { id: userId } = personNamed(server.db, who)
  server.db(signCards).add({ userId, taskId: 1 })
  await sign('09T12:00')
  goTo('11T12:00')
  const makeUp = (day: string) => as('signCardRecord/supplementarySign', { signData: `${day} 08:00:00` })
  for (const day of ['2031-03-09', '2031-03-11', '2031-02-28', '2031-03-00', 'yesterday']) {
    expect(await makeUp(day)).toMatchObject({ success: false })
  }
  expect(await as('signCardRecord/getCardCount/1')).toMatchObject({ data: 1 })
  expect(await makeUp('2031-03-10')).toMatchObject({ success: true })
  expect(await makeUp('2031-03-08')).toMatchObject({ message: '补签卡不足' })
  expect(await month()).toMatchObject({ continuousDays: 2 })
})

test('a reward goes out once a month, to an address of one’s own that later changes don’t touch', async () => {
  const address = server.db(addresses).filter(({ userId }) => userId === personNamed(server.db, who).id)[0]!
  const foreign = server.db(addresses).all()[0]!
  const { data: rewards } = await as<SignInReward[]>('signInReward/sign/1')
  const three = rewards.find(({ rewardCondition }) => rewardCondition === 3)!
  const claim = (addressId: number) => as('signGetRewardRecord/getRecord', { rewardId: three.id, addressId })

  await sign('01T12:00')
  await sign('02T12:00')
  expect(await claim(address.id)).toMatchObject({ message: '未达到领取要求' })
  await sign('03T12:00')
  expect(await claim(foreign.id)).toMatchObject({ success: false })
  expect(await claim(address.id)).toMatchObject({ success: true })
  expect(await claim(address.id)).toMatchObject({ success: false })
  const detail = address.addressDetail
  await as('receiveAddress/update', { ...address, addressDetail: '别处' })
  expect(server.db(rewardClaims).all().at(-1)).toMatchObject({ receiveAddressDetail: detail })
})
