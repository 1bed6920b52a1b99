import { onBeforeUnmount, watch } from 'vue'
import { appShown } from '@/platform/app'
import { onAppEvent } from '@/platform/events'
import { storage, writeFirst } from '@/platform/storage'
import { getAccessToken } from '@/stores/session'
import { myId } from '@/stores/user'
import { copyOf } from '@/utils/changedFields'
import { refreshUserInfo } from '@/utils/signIn'

interface Place {
  /** Where it was written; for what lasts the page's address. */
  place: string
  /** Nobody when it was written signed out. */
  writer: string
}

interface KeptWriting extends Place {
  writing: unknown
  /** Missing when the app was closed since. */
  given?: () => void
}

const idOf = ({ place, writer }: Place) => `${writer} ${place}`

const storageKey = 'unfinished_writings'
// Whatever else waits for the disk: the app may be closed any moment.
writeFirst(storageKey)
const onDisk = () => storage.get<KeptWriting[]>(storageKey) ?? []

function store(place: Place, writing?: unknown) {
  if (!place.writer) return
  const others = onDisk().filter((one) => idOf(one) !== idOf(place))
  if (writing) storage.set(storageKey, [...others, { ...place, writing }])
  else if (others.length < onDisk().length) storage.set(storageKey, others)
}

let kept: Map<string, KeptWriting> | undefined

/** In memory; at first what the last run of the app has left on the disk. */
const all = () => (kept ??= new Map(onDisk().map((one) => [idOf(one), one])))

/** What somebody was writing when the app was closed, and has not come back for. */
export const writingsLeftBy = (user: string) =>
  [...all().values()].filter(({ writer, given }) => writer === user && !given)

export function dropWriting(left: Place) {
  all().delete(idOf(left))
  store(left)
}

/**
 * When the login ends, what somebody is writing is kept in memory, and returned once: when the same user is at the
 * same place again. `given` then tells the page that it came from, which may still stand beneath. `putAside` does the
 * same for what is closed unfinished. What `lasts` is on the disk, too, whenever the app is not on screen: Android may
 * close it there, as behind the camera.
 */
export function useKeptWriting<Writing>(
  place: string,
  read: () => Writing | undefined,
  given: () => void,
  { lasts = false } = {},
) {
  let writer = myId()
  const here = () => ({ place, writer: (writer ||= myId()) })

  function keep(tell = given, writing = read()) {
    if (!writing) return
    all().set(idOf(here()), { ...here(), writing, given: tell })
    if (lasts) store(here(), copyOf(writing))
  }
  onAppEvent('logout', () => keep())

  /** What changes while the app is hidden counts, too: an upload ends, or the post is out. */
  const state = () => {
    const writing = read()
    return writing && (appShown.value ? 'on screen' : { text: JSON.stringify(writing) })
  }
  if (lasts) {
    watch(state, (now) => now === 'on screen' || store(here(), now && JSON.parse(now.text)), { flush: 'sync' })
  }

  let isGone = false
  onBeforeUnmount(() => {
    isGone = true
    // Not closed by who wrote it: their login has ended, and by now somebody else's may have begun.
    if (!getAccessToken() || (writer && writer !== myId())) return keep()
    if (all().get(idOf(here()))?.given === given) all().delete(idOf(here()))
    if (lasts) store(here())
  })

  async function claim() {
    // Right after a sign-in the user's record is still on its way.
    if (getAccessToken() && !myId()) await refreshUserInfo()
    const found = all().get(idOf({ place, writer: myId() })) ?? all().get(idOf({ place, writer: '' }))
    if (isGone || !found) return
    all().delete(idOf(found))
    found.given?.()
    return found.writing as Writing
  }

  /** Nothing to wait for when nothing is kept for this place. */
  const takeBack = () => ([...all().values()].some((one) => one.place === place) ? claim() : undefined)
  // Nobody has to be told: where it was written is closed.
  const putAside = (writing?: Writing) => keep(() => {}, writing)

  return { takeBack, putAside }
}
