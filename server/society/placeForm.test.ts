import { afterAll, beforeAll, expect, test } from 'vitest'
import { memberRole, placeReview } from '../../src/utils/codes'
import { startServer, type RunningServer } from '../index'
import { systemMessageRecords } from '../chat/chats'
import { call } from '../testing'
import { circle, society } from './placeKinds'

let server: RunningServer
beforeAll(async () => void (server = await startServer({ quiet: true })))
afterAll(() => server.close())

test.each([
  ['society', 'corporation/update', society, placeReview.waiting],
  ['circle', 'circleGroup/update', circle, placeReview.approved],
])('an approved %s that is changed keeps its approval only if it is a circle', async (_, path, kind, checkStatus) => {
  const place = server.db(kind.places).find(1)!
  expect(place.checkStatus).toBe(placeReview.approved)
  const owner = server.db(kind.members).filter(({ placeId, role }) => placeId === 1 && role === memberRole.owner)[0]!
  const picture = '/app/pictures/post-01.webp'
  const form = { id: 1, name: place.name, profileImageUrl: picture, backgroundImageUrl: picture, tagIds: [1] }
  expect(await call(server, path, { ...form, introduce: '换个简介' }, owner.userId)).toMatchObject({ success: true })
  expect(place).toMatchObject({ introduction: '换个简介', checkStatus })
})

test.each([
  ['society', 'corporation/changeCorporation', society],
  ['circle', 'circleGroup/changeCircle', circle],
])('the new owner of a %s hears of it once', async (_, path, kind) => {
  const { name } = server.db(kind.places).find(1)!
  const members = server.db(kind.members).filter(({ placeId, isBlack }) => placeId === 1 && !isBlack)
  const owner = members.find(({ role }) => role === memberRole.owner)!
  const heir = members.find(({ role }) => role === memberRole.member)!
  const handOver = { id: 1, createUserId: heir.userId }
  const answers = [await call(server, path, handOver, owner.userId), await call(server, path, handOver, owner.userId)]
  expect(answers).toMatchObject([{ success: true }, { success: false }])
  const news = server
    .db(systemMessageRecords)
    .filter(({ content }) => content?.includes(`「${name}」转让给了你`) ?? false)
  expect(news).toMatchObject([{ userId: heir.userId }])
})
