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

/** Neighbouring provinces; `code` is a value of the code table `SevenGeographicalRegions`. */
export interface RegionGroup {
  code: number
  name: string
  regionDto: Region[]
}

export const listRegion = () => post<Region[]>('region/list')
export const selectForPostRegion = () => post<RegionGroup[]>('region/selectForPost')
