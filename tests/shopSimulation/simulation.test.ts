import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { playBoxes } from './boxes'
import { playOrders } from './orders'
import { playParcels } from './parcels'
import { playSchedule } from './schedule'
import { playStalls } from './stalls'
import { playStoreOrders } from './storeOrders'

declare const setImmediate: (run: (done?: unknown) => void) => void

/** Promises go on once the current turn of the event loop is over. */
const settle = () => new Promise((resolve) => setImmediate(resolve))

// SEED=123 plays one schedule again, SCHEDULES=100000 looks further.
const { SEED, SCHEDULES } = import.meta.env
const firstSeed = Number(SEED ?? 1)
const schedules = Number(SCHEDULES ?? (SEED ? 1 : 300))
vi.setConfig({ testTimeout: 60_000 + schedules * 500 })

// What a line does depends on the day: without this a seed would play another story at another hour.
beforeAll(() => void vi.setSystemTime('2026-05-04T18:00:00+08:00'))
afterAll(() => void vi.useRealTimers())

it('keeps names, prices and stock as they were typed, less what was sold', async () => {
  for (let seed = firstSeed; seed < firstSeed + schedules; seed++) {
    expect(await playSchedule(seed, settle), `SEED=${seed}`).toEqual([])
  }
})

it('keeps stock, money and parcels right, whoever orders, pays, cancels, hands over and sends', async () => {
  for (let seed = firstSeed; seed < firstSeed + Math.ceil(schedules / 5); seed++) {
    expect(await playOrders(seed, settle), `SEED=${seed}`).toEqual([])
  }
})

it('gives every set of every order one place in its box, and loses no fen on the way', async () => {
  for (let seed = firstSeed; seed < firstSeed + Math.ceil(schedules / 5); seed++) {
    expect(await playBoxes(seed, settle), `SEED=${seed}`).toEqual([])
  }
})

it('loses no goods and no money on their way from stock to the doorstep', async () => {
  for (let seed = firstSeed; seed < firstSeed + schedules / 6; seed++) {
    expect(await playParcels(seed, settle), `SEED=${seed}`).toEqual([])
  }
})

it('keeps a store and its buyers agreed on what is paid, and where it goes', async () => {
  for (let seed = firstSeed; seed < firstSeed + Math.ceil(schedules / 5); seed++) {
    expect(await playStoreOrders(seed, settle), `SEED=${seed}`).toEqual([])
  }
})

it('sells no piece, no turn and no coupon of a stall twice, and keeps no money for nothing', async () => {
  for (let seed = firstSeed; seed < firstSeed + schedules / 4; seed++) {
    expect(await playStalls(seed, settle), `SEED=${seed}`).toEqual([])
  }
})
