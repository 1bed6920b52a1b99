import type { Chance } from '../simulation/chance'

export type Trade = { orderNo: string | null; alipayPayParams?: string | null }
export type Call = <Data>(path: string, body?: unknown) => Promise<Data>

/** The provider's word and the phone's may contradict each other, and come in any order. */
export async function settleTrade(
  chance: Chance,
  provider: Call,
  { alipayPayParams }: Trade,
  giveUp: () => Promise<unknown>,
) {
  const trade = Object.fromEntries(new URLSearchParams(alipayPayParams ?? ''))
  const steps = [() => provider('dev/pay', trade), giveUp].filter(() => chance.happens(0.7))
  if (chance.happens(0.3)) steps.reverse()
  for (const step of steps) await step().catch(() => {})
}
