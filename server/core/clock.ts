/** The server's own time, so that a test can let a token or a code expire without waiting. */
export function createClock() {
  let ahead = 0
  return {
    now: () => Date.now() + ahead,
    move: (ms: number) => void (ahead += ms),
  }
}

export type Clock = ReturnType<typeof createClock>
