import { chanceFrom } from '../../server/core/chance'

/** The same for the same seed, so that a failing schedule can be played again. */
export function createChance(seed: number) {
  const chance = chanceFrom(Math.imul(seed + 1, 0x9e3779b1))
  return { ...chance, happens: (probability: number) => chance.random() < probability }
}

export type Chance = ReturnType<typeof createChance>
