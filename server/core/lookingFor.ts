/** Whether a name holds what somebody looks for. Capitals don't count: phones begin each search with one. */
export function lookingFor(typed: unknown) {
  const words = String(typed ?? '')
    .trim()
    .toLowerCase()
  return (name: string) => name.toLowerCase().includes(words)
}
