import { expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { selectChatFriendList } from '@/api/chatFriend'
import { TransportError, transportCodes } from '@/platform/http'
import { findFriends } from './friends'
import { useFriendsByName } from './useFriendsByName'

vi.mock('@/api/chatFriend')

const peopleNamed = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: index, friendId: index + 1, remarkName: `漫友${index + 1}` }))

it.each([
  [250, '漫友250'],
  [150, undefined],
])('of %i friends, finds those by name that did not come at once', async (count, found) => {
  vi.useFakeTimers()
  const all = peopleNamed(count)
  const select = vi.mocked(selectChatFriendList).mockReset()
  select.mockImplementation(async ({ size, remarkName = '' }) => ({
    code: 200,
    success: true,
    message: '',
    data: all.filter((row) => row.remarkName.includes(remarkName)).slice(0, size),
  }))
  select.mockRejectedValueOnce(new TransportError(transportCodes.interrupted, ''))
  const scope = effectScope()
  const { typed, friends } = scope.run(useFriendsByName)!
  await vi.advanceTimersByTimeAsync(1000)
  expect(friends.value).toBeUndefined()
  await vi.advanceTimersByTimeAsync(4000)

  for (const text of ['漫友2', '漫友25', ' 漫友250 ']) {
    typed.value = text
    await nextTick()
  }
  // Not "nobody" before the server has been asked.
  if (found) expect(friends.value).toBeUndefined()
  await vi.advanceTimersByTimeAsync(600)
  expect(findFriends(friends.value!, typed.value).map(({ remarkName }) => remarkName)).toEqual(found ? [found] : [])
  expect(select).toHaveBeenCalledTimes(found ? 3 : 2)

  typed.value = ''
  await nextTick()
  expect(friends.value).toHaveLength(found ? 201 : count)
  scope.stop()
  vi.useRealTimers()
})
