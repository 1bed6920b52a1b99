import type { Region } from '@/api/region'

/** Their names differ from list to list ("香港", "香港特别行政区"): the code says which province it is. */
export const holds = (provinces: readonly Region[], { code }: Region) => provinces.some((one) => one.code === code)

const provinceCount = 34

/** Where nothing is set, things are sent free. */
export const freeProvinceCount = (lists: readonly (readonly Region[])[]) =>
  Math.max(0, provinceCount - new Set(lists.flat().map(({ code }) => code)).size)
