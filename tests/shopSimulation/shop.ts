import { createApp } from '../../server/core/app'
import { createBackend } from '../../server/core/backend'
import '../../server/routes'
import { fillTown } from '../../server/samples'
import { TransportError, transportCodes } from '@/platform/http'
import type { Chance } from '../simulation/chance'
import type { Timeline } from '../simulation/timeline'

/** The local backend behind a bad network: answers come late, requests and answers get lost. */
export function createShop(timeline: Timeline, chance: Chance) {
  const backend = createBackend()
  fillTown(backend.db)
  const app = createApp(backend)
  const weather = { isBad: true }
  const slowest = chance.pick([100, 400, 6000])
  const lossRate = chance.pick([0.02, 0.1, 0.3])

  /**
   * How the phone of one person reaches the backend; `arrived` hears of each call that got there. Some may come twice:
   * browsers ask again by themselves when a connection breaks.
   */
  function lineOf(userId: number, arrived: (path: string, body: any) => void = () => {}, comesTwice = /^$/) {
    const headers = {
      'Content-Type': 'application/json',
      Authorization: `Bearer ${backend.sessions.signIn(userId).accessToken}`,
    }
    const travel = () =>
      new Promise<void>((resolve, reject) => {
        const isLost = weather.isBad && chance.happens(lossRate)
        const lost = new TransportError(transportCodes.interrupted, '网络中断')
        timeline.after(chance.between(5, slowest), () => (isLost ? reject(lost) : resolve()))
      })
    return async <Data>(path: string, body?: unknown): Promise<Data> => {
      await travel()
      const request = { method: 'POST', headers, body: JSON.stringify(body) }
      const reach = async () => (await app.request(`/app/v1/system/${path}`, request)).json()
      let answer = await reach()
      if (comesTwice.test(path) && weather.isBad && chance.happens(0.1)) {
        await new Promise((resolve) => timeline.after(chance.between(5, slowest), () => resolve(undefined)))
        answer = await reach()
      }
      if (answer.success) arrived(path, body)
      await travel()
      if (!answer.success) throw new Error(answer.message)
      return answer.data
    }
  }

  return { ...backend, weather, lineOf }
}
