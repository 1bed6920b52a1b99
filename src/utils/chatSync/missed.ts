import type { ChatStorage } from '../chatStorge/parts'

/** Moments in milliseconds by group or peer id. */
export type Moments = Record<string, number>

/** Ids of what one run was refused. */
export interface Refused {
  groups: string[]
  peers: string[]
}

/**
 * What came until then has been fetched, or was read on another phone. For chats by the server's clock, of which their
 * list tells; for notices nothing does, so it is this phone's.
 */
export type Known = Record<'chats' | 'notices', number>

interface Missed {
  /** From when on group messages are missing; kept until a run ended without error. */
  cursors?: Moments
  /** The same for a connection that was made while a run was under way. */
  next?: Moments
  /** The same for groups that the server refused to tell of, while all others are caught up with. */
  refused?: Moments
  /** Conversations marked read on the server, with the time of the last message that the phone had then. */
  markedRead?: Moments
  /**
   * What came while this phone told the server of its own reading. The server takes it for read, though nobody has read it.
   * By conversation key up to when that was, by kind of notice how many.
   */
  unseen?: Record<string, number>
  known?: Known
}

/** What is known to be possibly missing, for each user; survives a restart in the middle of a catch-up. */
export function createMissedState(storage: ChatStorage) {
  const keyOf = (userId: string) => `QVN_chat_sync_${userId}`
  const read = (userId: string) => storage.get<Missed>(keyOf(userId)) ?? {}
  const write = (userId: string, missed: Missed) => storage.set(keyOf(userId), missed)

  return {
    /** The cursors to use now: those of the first connection that has not been caught up with. */
    begin(userId: string, current: Moments) {
      const { refused, cursors = { ...current, ...refused }, markedRead, unseen, known } = read(userId)
      write(userId, { cursors, markedRead, unseen, known })
      return cursors
    },
    keepForNext(userId: string, current: Moments) {
      const missed = read(userId)
      write(userId, { ...missed, next: missed.next ?? current })
    },
    complete(userId: string, { groups, peers }: Refused, known: Known, isUnread: (key: string) => boolean) {
      const { cursors = {}, next, markedRead = {}, unseen = {} } = read(userId)
      const refused = Object.fromEntries(groups.map((id) => [id, cursors[id] ?? 0]))
      write(userId, {
        cursors: next && { ...next, ...refused },
        refused,
        markedRead: Object.fromEntries(Object.entries(markedRead).filter(([id]) => peers.includes(id))),
        unseen: Object.fromEntries(Object.entries(unseen).filter(([key]) => isUnread(key))),
        known,
      })
    },
    noteMarkedRead(userId: string, peerId: string, time: number) {
      const missed = read(userId)
      write(userId, { ...missed, markedRead: { [peerId]: time, ...missed.markedRead } })
    },
    markedReadSince: (userId: string, peerId: string): number | undefined => read(userId).markedRead?.[peerId],
    noteUnseen(userId: string, key: string, value: number) {
      const missed = read(userId)
      write(userId, { ...missed, unseen: { ...missed.unseen, [key]: value } })
    },
    unseen: (userId: string, key: string) => read(userId).unseen?.[key] ?? 0,
    knownUntil: (userId: string, kind: keyof Known) => read(userId).known?.[kind] ?? 0,
  }
}

export type MissedState = ReturnType<typeof createMissedState>
