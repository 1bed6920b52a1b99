import { nextTick } from 'vue'
import { expect, test } from 'vitest'
import type { PlaceMember, PlaceMembersQuery } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import { emitAppEvent } from '@/platform/events'
import { societyMembers, type MemberAction } from './members'
import { useMemberLists } from './useMemberLists'

/** A place of 25 people, listed as the server does it: the blacklisted among the barred alone. */
async function open() {
  const people: PlaceMember[] = Array.from({ length: 25 }, (_, index) => ({
    userId: index + 1,
    name: `${index + 1}`,
    profilePictureUrl: '',
    userRole: 2,
    banSpeak: false,
    isBlack: false,
  }))
  const select = async (_placeId: unknown, { page = 1, size = 10, banSpeak }: PlaceMembersQuery) => {
    const rows = people.filter((row) => (banSpeak ? row.banSpeak || row.isBlack : !row.isBlack))
    return { data: rows.slice((page - 1) * size, page * size) } as ApiResponse<PlaceMember[]>
  }
  const lists = useMemberLists({ ...societyMembers, select }, 1)
  const settle = async () => {
    await nextTick()
    await new Promise((resolve) => setTimeout(resolve))
  }
  await settle()

  const find = (userId: number) => people.find((row) => row.userId === userId)!
  return {
    shown: () => lists.tab.value.list.rows.value.map(({ userId }) => userId),
    more: () => lists.tab.value.list.more(),
    async turnTo(index: number) {
      lists.current.value = index
      await settle()
    },
    async change(userId: number, change: Partial<PlaceMember>, action: Partial<MemberAction> = {}) {
      const before = { ...find(userId) }
      Object.assign(find(userId), change)
      lists.follow(before, action as MemberAction, change)
      emitAppEvent('place-changed')
      await settle()
    },
  }
}

const barredTab = 3

test('the barred show whoever was muted before the first visit, and after it', async () => {
  const { change, turnTo, shown } = await open()
  await change(2, { banSpeak: true })
  await change(3, { banSpeak: true })
  await turnTo(barredTab)
  expect(shown()).toEqual([2, 3])
  await change(2, { banSpeak: false })
  await change(3, { banSpeak: false })
  expect(shown()).toEqual([])
  await turnTo(0)
  await change(5, { banSpeak: true })
  await turnTo(barredTab)
  expect(shown()).toEqual([5])
})

test('who is muted and blacklisted stays among the barred until both are lifted', async () => {
  const { change, turnTo, shown } = await open()
  await change(4, { banSpeak: true })
  await change(4, { isBlack: true })
  await turnTo(barredTab)
  await change(4, { banSpeak: false })
  expect(shown()).toEqual([4])
  await change(4, { isBlack: false })
  expect(shown()).toEqual([])
})

test('after a member was blacklisted the next page leaves nobody out', async () => {
  const { change, more, shown } = await open()
  await change(1, { isBlack: true })
  await more()
  await more()
  await more()
  expect(shown()).toEqual(Array.from({ length: 24 }, (_, index) => index + 2))
})
