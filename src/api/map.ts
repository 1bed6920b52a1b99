import { config } from '@/config'
import { http } from '@/platform/http'
import type { Position } from '@/platform/location'
import { withParams } from './queryString'
import { timeLimit as timeout } from './timeLimit'

/** A spot as the map service describes it. */
export interface Spot {
  name: string
  address: string
  /** Longitude, comma, latitude. */
  location: string
  /** Metres; only in a search around a point. */
  distance?: string | number
}

interface Address {
  /** An empty list where the province is the city. */
  city?: string | unknown[]
  province?: string
  adcode?: string
}

const pointText = ({ longitude, latitude }: Position) => `${longitude},${latitude}`

/** The outside service is asked directly: no session, no envelope. */
async function ask<Answer>(path: string, query: Record<string, unknown>): Promise<Answer> {
  const url = config.map.origin + withParams(path, { key: config.map.key, ...query })
  const { status, body } = await http({ method: 'GET', url, timeout })
  if (status !== 200 || !body) throw new Error(`The map service answered ${status}`)
  return body as Answer
}

const firstPage = { offset: 20, page: 1, extensions: 'all' }

export async function findCity(position: Position) {
  const { regeocode } = await ask<{ regeocode: { addressComponent: Address } }>('/v3/geocode/regeo', {
    location: pointText(position),
  })
  const { city, province, adcode } = regeocode.addressComponent
  return { name: typeof city === 'string' && city ? city : (province ?? ''), code: adcode ?? '' }
}

export const spotsAround = async (position: Position, keywords: string) =>
  (await ask<{ pois?: Spot[] }>('/v5/place/around', { keywords, location: pointText(position), ...firstPage })).pois ??
  []

export const spotsByKeyword = async (keywords: string, region?: string) =>
  (await ask<{ pois?: Spot[] }>('/v5/place/text', { keywords, ...firstPage, region })).pois ?? []
