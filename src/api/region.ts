import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface Region {
  id: Id
  /** Six-digit administrative code. */
  code: string
  name: string
  parentCode: string
  fullPath: string
  /** The capital letter under which a city is indexed. */
  nameCn: string
  childRegions?: Region[]
}

export const listRegion = () => post<Region[]>('region/list')
/** The provinces, grouped by the codes of `SevenGeographicalRegions`. */
export const selectForPostRegion = () => post('region/selectForPost')
