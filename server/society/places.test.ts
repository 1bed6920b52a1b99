import { afterAll, beforeAll, expect, test } from 'vitest'
import { ClubActionType, memberRole } from '../../src/utils/codes'
import { chanceFrom } from '../core/chance'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { circleMembers } from './circles'
import { belongs, isMuted, type Member } from './members'
import { placeRecords } from './placeLog'
import { societyMembers } from './societies'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

test('no sequence of calls leaves a place without its owner, a person in two societies, mutes an owner, or ends a mute or a membership unasked', async () => {
  const { pick, between } = chanceFrom(7)
  const picture = '/app/pictures/post-01.webp'
  const form = { profileImageUrl: picture, backgroundImageUrl: picture, introduce: '一起玩', tagIds: [1] }
  const people = Array.from({ length: 12 }, (_, index) => index + 1)
  const steps = [
    'corporationApply/applyAdd',
    'corporationApply/process',
    'corporationApply/exit',
    'corporation/changeCorporation',
    'corporation/create',
    ...['toBlackList', 'removeBlackList', 'setAdministrator', 'cancelAdministrator', 'toBanSpeak', 'delete'].flatMap(
      (step) => [`corporationMembers/${step}`, `circleMembers/${step}`],
    ),
    'circleOperate/applyAdd',
    'circleOperate/exit',
    'circleGroup/changeCircle',
  ]
  const answered = new Set<string>()
  const peopleWho = (test: (member: Member) => boolean) =>
    [societyMembers, circleMembers].flatMap((table, kind) =>
      server
        .db(table)
        .filter(test)
        .map(({ placeId, userId }) => `${kind}-${placeId}: ${userId}`),
    )
  const muted = () => peopleWho((member) => isMuted(server, member))
  const belonging = () => peopleWho(belongs)
  const missing = (before: string[], now: string[]) => before.filter((one) => !now.includes(one))

  for (let count = 0; count < 500; count++) {
    const path = pick(steps)
    const place = between(1, 4)
    const table = path.startsWith('corporation') ? societyMembers : circleMembers
    const insiders = server.db(table).filter(({ placeId }) => placeId === place)
    const owner = insiders.find(({ role }) => role === memberRole.owner)!
    const somebody = () => (between(0, 2) ? pick(insiders).userId : pick(people))
    const userId = somebody()
    const requests = server
      .db(placeRecords)
      .filter((row) => row.placeId === place && row.actionType === ClubActionType.join)
    const body = {
      ...form,
      name: `第${count}社`,
      id: path === 'corporationApply/process' ? pick(requests)?.id : place,
      corporationId: place,
      circleId: place,
      userId,
      createUserId: userId,
      banType: between(0, 3),
    }
    const mutedBefore = muted()
    const belongedBefore = belonging()
    const method = path.endsWith('/delete') ? 'DELETE' : 'POST'
    const { code } = await call(server, path, body, between(0, 1) ? owner.userId : somebody(), method)
    if (code === 200) answered.add(path)
    const isHeir = (one: string) => path.includes('/change') && one.endsWith(`: ${userId}`)
    const unmuted = missing(mutedBefore, muted()).filter((one) => !isHeir(one))
    expect(unmuted, `${count}: ${path}`).toEqual([])
    if (path.endsWith('/removeBlackList')) expect(missing(belongedBefore, belonging()), `${count}`).toEqual([])

    const members = server.db(societyMembers).filter(belongs)
    const ids = members.map((member) => member.userId)
    expect(new Set(ids).size, `${count}: ${path}`).toBe(ids.length)
    for (const rows of [server.db(societyMembers).all(), server.db(circleMembers).all()]) {
      const places = new Set(rows.map(({ placeId }) => placeId))
      const owned = rows.filter((member) => belongs(member) && member.role === memberRole.owner)
      expect(owned.map(({ placeId }) => placeId).sort(), `${count}: ${path}`).toEqual([...places].sort())
      const mutedOwners = owned.filter((member) => isMuted(server, member))
      expect(mutedOwners, `${count}: ${path}`).toEqual([])
    }
  }
  expect([...answered].sort()).toEqual([...steps].sort())
})
