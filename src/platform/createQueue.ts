/** A line of its own: each piece of work begins when the one before it has ended, also when that one failed. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return function inTurn<Result>(work: () => Result | Promise<Result>): Promise<Result> {
    const turn = last.then(work)
    last = turn.catch(() => undefined)
    return turn
  }
}
