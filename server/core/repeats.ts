/** Browsers repeat a millisecond later; a person's second tap takes longer. */
const kept = 1000

/**
 * Where a line that has served before breaks without a byte of an answer, browsers send the call again by themselves.
 * Servers know such a repeat: it gets the answer of the first, and nothing is done twice.
 */
export function createRepeats() {
  const answers = new Map<string, Response>()
  return {
    keep(call: string, answer: Response) {
      answers.set(call, answer)
      setTimeout(() => answers.delete(call), kept).unref()
    },
    take(call: string) {
      const answer = answers.get(call)
      answers.delete(call)
      return answer
    },
  }
}
