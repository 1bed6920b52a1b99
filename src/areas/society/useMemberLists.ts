import type { PlaceMember } from '@/api/place'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import type { Id } from '@/utils/sameId'
import type { MemberAction, PlaceMembersSettings } from './members'

/** The members of a place in tabs that stay in step, whatever the moderators do in one of them. */
export function useMemberLists(
  settings: PlaceMembersSettings,
  placeId: Id,
  /** Told the first page of everybody, whenever it comes. */
  arrive: (members: PlaceMember[]) => void,
) {
  const tabs = settings.tabs.map((tab, index) => ({
    ...tab,
    list: usePagedList<PlaceMember>({
      async load(page, size) {
        const answer = await settings.select(placeId, { ...tab.query, page, size })
        if (!index && page === 1) arrive(answer.data ?? [])
        return answer
      },
      keyOf: ({ userId }) => userId,
    }),
  }))
  const all = tabs.slice(0, -1).map(({ list }) => list)
  const barred = tabs[tabs.length - 1]!.list

  /** The server lists whoever is blacklisted among the barred alone. */
  function followBlacklist(userId: Id, isBlack: boolean) {
    for (const list of all) {
      if (list.find(userId)) list.shift(isBlack ? 1 : -1)
      else if (!isBlack && list.loaded.value) void list.renew()
    }
  }

  /** Brings every list up to what has been done to a member. */
  function follow(member: PlaceMember, { expels }: MemberAction, change: Partial<PlaceMember>) {
    const { userId } = member
    if (expels) {
      for (const { list } of tabs) list.remove(userId)
      return
    }
    for (const { list } of tabs) list.change(userId, change)
    if (change.isBlack !== undefined) followBlacklist(userId, change.isBlack)
    const now = { ...member, ...change }
    if (!now.banSpeak && !now.isBlack) barred.remove(userId)
    // Before its first visit the list stays empty, or it would never load.
    else if (barred.loaded.value && !barred.find(userId)) barred.appendEarly(now)
  }

  const tabbed = useTabbedLists(tabs)

  /** Reads again whatever has been read before. */
  const refresh = () =>
    Promise.all(
      tabs.map(({ list }) => {
        if (list.loaded.value) return list.renew()
        return list === tabbed.tab.value.list && list.refresh()
      }),
    )

  return { ...tabbed, refresh, follow }
}
