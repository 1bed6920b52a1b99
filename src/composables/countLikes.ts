import { quietly } from '@/api/quietly'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page'

/** The figures at the head of a page take in the likes given beneath them. A covered page reads them when it shows again. */
export function countLikes(reload: () => Promise<unknown>) {
  const { isOnTop } = usePage()
  onAppEvent('updateArticleLike', () => void (isOnTop() && quietly(reload)))
}
