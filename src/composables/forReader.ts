/** Whether somebody has read on since they asked for something new. */
type HasReadOn = () => boolean

let current: HasReadOn = () => false

/** Who asks for what is refreshed right now; code on its own account never reads on. */
export const currentReader = () => current

/**
 * For a refresh that somebody asks for with a finger: a list keeps their place where they have read on when its answer
 * comes. Only the lists that `work` refreshes at once, not what follows an answer.
 */
export function forReader<Result>(hasReadOn: HasReadOn, work: () => Result): Result {
  const before = current
  current = hasReadOn
  try {
    return work()
  } finally {
    current = before
  }
}
