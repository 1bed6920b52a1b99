const percent = (share: number) => Math.min(Math.max(share, 0), 100)

/**
 * How far the two halves of the line at each stage are filled, in percent. The way to the next stage fills this one's
 * right half first, then the next one's left half.
 */
export function stageLines(days: number, conditions: readonly number[]) {
  const last = conditions.length - 1
  const wayFrom = (stage: number) => {
    const [from = 0, to = 0] = conditions.slice(stage, stage + 2)
    if (days <= from) return 0
    return days >= to ? 100 : ((days - from) / (to - from)) * 100
  }
  return conditions.map((condition, stage) => {
    const isReached = days >= condition
    const left = stage ? 2 * (wayFrom(stage - 1) - 50) : condition && (days / condition) * 100
    const right = stage === last ? (isReached ? 100 : 0) : 2 * wayFrom(stage)
    return { left: percent(left), right: percent(right), isReached }
  })
}
