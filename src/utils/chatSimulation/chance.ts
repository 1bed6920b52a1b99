/** The same numbers for the same seed, so that a failing schedule can be played again. */
export function createChance(seed: number) {
  let state = Math.imul(seed + 1, 0x9e3779b1)
  function random() {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1))
  return {
    between,
    happens: (probability: number) => random() < probability,
    pick: <T>(list: readonly T[]) => list[between(0, list.length - 1)] as T,
  }
}

export type Chance = ReturnType<typeof createChance>
