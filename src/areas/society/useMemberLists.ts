import type { PlaceMember } from '@/api/place'
import { quietly } from '@/api/quietly'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import { onAppEvent } from '@/platform/events'
import type { Id } from '@/utils/sameId'
import type { MemberAction, PlaceMembersSettings } from './members'

/** The members of a place in tabs, which are read again after each step of the user's. */
export function useMemberLists(settings: PlaceMembersSettings, placeId: Id) {
  const tabs = settings.tabs.map((tab) => ({
    ...tab,
    list: usePagedList<PlaceMember>({
      load: (page, size) => settings.select(placeId, { ...tab.query, page, size }),
      keyOf: ({ userId }) => userId,
    }),
  }))

  /** Shows at once what has been done to a member: a button must not offer it again until the lists have come. */
  function follow({ userId }: PlaceMember, { expels }: MemberAction, change: Partial<PlaceMember>) {
    for (const { list } of tabs) {
      if (expels) list.remove(userId)
      else list.change(userId, change)
    }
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

  onAppEvent('place-changed', () => void quietly(refresh))

  return { ...tabbed, everybody: tabs[0]!.list, refresh, follow }
}
