/** Simulated time: what is due runs in order, and minutes pass in microseconds. */
export function createTimeline(start: number) {
  const due: { time: number; number: number; run: () => void }[] = []
  let time = start
  let count = 0

  function at(moment: number, run: () => void) {
    const entry = { time: Math.max(moment, time), number: count++, run }
    let place = due.length
    while (place > 0 && due[place - 1]!.time <= entry.time) place--
    due.splice(place, 0, entry)
    return () => void (entry.run = () => {})
  }

  return {
    now: () => time,
    at,
    after: (milliseconds: number, run: () => void) => at(time + milliseconds, run),
    /** Runs what is due until then; `settle` lets promises go on after each step. */
    async runUntil(end: number, settle: () => Promise<unknown>) {
      for (let next = due[due.length - 1]; next && next.time <= end; next = due[due.length - 1]) {
        due.pop()
        time = next.time
        next.run()
        await settle()
      }
      time = end
    },
  }
}

export type Timeline = ReturnType<typeof createTimeline>
