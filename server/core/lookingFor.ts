import { keptText } from '../../src/utils/keptText'

/**
 * Whether a name holds what somebody looks for. Capitals don't count: phones begin each search with one. Nor do the
 * invisible signs of what was pasted.
 */
export function lookingFor(typed: unknown) {
  const words = keptText(String(typed ?? '')).toLowerCase()
  return (name: string) => name.toLowerCase().includes(words)
}
