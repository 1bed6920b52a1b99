/** Chance that repeats: the same start gives the same numbers, and with them the same town or the same test run. */
export function chanceFrom(start: number) {
  let state = start
  /** 0 up to, not including, 1. */
  function random() {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  /** A whole number, both ends possible. */
  const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1))
  return { random, between, pick: <T>(list: readonly T[]) => list[between(0, list.length - 1)] as T }
}

export type Chance = ReturnType<typeof chanceFrom>
