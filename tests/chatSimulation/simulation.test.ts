import { expect, it, vi } from 'vitest'
import { findFaults } from './faults'
import { playSchedule } from './schedule'

declare const setImmediate: (run: (done?: unknown) => void) => void

/** Promises go on once the current turn of the event loop is over. */
const settle = () => new Promise((resolve) => setImmediate(resolve))

// SEED=123 plays one schedule again, SCHEDULES=100000 looks further.
const { SEED, SCHEDULES } = import.meta.env
const firstSeed = Number(SEED ?? 1)
const schedules = Number(SCHEDULES ?? (SEED ? 1 : 1200))
vi.setConfig({ testTimeout: 60_000 + schedules * 500 })

it('keeps every message exactly once, in order, whatever the network does', async () => {
  // A failing catch-up is part of the game and reports itself.
  const reports = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (let seed = firstSeed; seed < firstSeed + schedules; seed++) {
    // Half of the phones are abroad: times travel in the server's own.
    vi.stubEnv('TZ', seed % 2 ? 'Asia/Shanghai' : 'Asia/Tokyo')
    const faults = findFaults(await playSchedule(seed, settle))
    expect(faults, `SEED=${seed}`).toEqual([])
    reports.mockClear()
  }
})
