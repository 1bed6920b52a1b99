let depth = 0

export const isQuiet = () => depth > 0

/**
 * For what nobody waits for: the calls that `work` sends say nothing of their failures. Only those that it sends at
 * once, not what follows an answer.
 */
export function quietly<Result>(work: () => Result): Result {
  depth++
  try {
    return work()
  } finally {
    depth--
  }
}
