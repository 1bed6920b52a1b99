import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { copyOf } from './changedFields'
import type { Id } from './sameId'

/** Something new that was sent, while no answer has said that it is there. */
export interface Unanswered<Sent, Made = unknown> {
  sent: Sent
  /** When the sending began, by this phone's clock. */
  since: number
  /** Found by now. It may read otherwise since then. */
  made?: Made
}

type Kind = 'activity' | 'article' | 'chatGroup' | 'comment' | 'lottery' | 'place'

/** What this phone knows to be there can't be what got lost: who sends the same twice on purpose gets two. */
const known = new Set<string>()

export const isKnown = (kind: Kind, id: Id) => known.has(`${kind} ${id}`)

/**
 * Makes one thing, however often its answer gets lost: before it is sent again, `find` looks for what reads like it.
 * While nobody can tell, nothing is sent.
 */
export function createOnce<Sent extends object, Made extends { id: Id }>(
  kind: Kind,
  find: (lost: Unanswered<Sent>) => Promise<Made[]>,
) {
  const once = {
    /** Whoever keeps what is being written keeps this, too. */
    lost: undefined as Unanswered<Sent, Made> | undefined,

    know(...ids: (Id | null | undefined)[]) {
      for (const id of ids) known.add(`${kind} ${id}`)
    },

    /** For what bears no time of its making: what is there before the first try is older. */
    async knowOlder(read: () => Promise<{ id: Id }[]>) {
      try {
        const before = await quietly(read)
        if (!once.lost) once.know(...before.map(({ id }) => id))
      } catch (reason) {
        console.warn('Older ones unknown', reason)
      }
    },

    /** What an earlier try has made, and whether `now` says something else. */
    async earlier(now: Sent) {
      const { lost } = once
      if (!lost) return undefined
      lost.made ??= (await find(lost)).find(({ id }) => !isKnown(kind, id))
      if (!lost.made) return void (once.lost = undefined)
      once.know(lost.made.id)
      return { made: lost.made, isChanged: JSON.stringify(now) !== JSON.stringify(lost.sent) }
    },

    async send<Answer>(sent: Sent, call: (sent: Sent) => Promise<Answer>) {
      once.lost = { sent: copyOf(sent), since: Date.now() }
      try {
        const answer = await call(sent)
        once.lost = undefined
        return answer
      } catch (reason) {
        // A refusal has made nothing: what reads like it is older.
        if (typeof reason === 'string' && !isOutage(reason)) once.lost = undefined
        throw reason
      }
    },
  }
  return once
}
