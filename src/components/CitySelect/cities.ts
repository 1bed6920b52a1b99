import type { Region } from '@/api/region'
import type { Id } from '@/utils/sameId'

export interface City {
  /** Empty for the whole country. */
  code: string
  parentCode: string
  name: string
  id?: Id
  fullPath?: string
}

export const wholeCountry: City = { code: '', parentCode: '', name: '全国' }

export const hotCities: City[] = [
  { name: '北京市', code: '110000', parentCode: '110000' },
  { name: '上海市', code: '310000', parentCode: '310000' },
  { name: '成都市', code: '510100', parentCode: '510000' },
  { name: '深圳市', code: '440300', parentCode: '440000' },
  { name: '西安市', code: '610100', parentCode: '610000' },
  { name: '洛阳市', code: '410300', parentCode: '410000' },
  { name: '南京市', code: '320100', parentCode: '320000' },
  { name: '郑州市', code: '410100', parentCode: '410000' },
]

/** No Chinese name begins with I. */
const letters = [...'ABCDEFGHJKLMNOPQRSTUVWXYZ']

/** Cities by their initial. A province counts through its cities; one without any stands for itself. */
export function indexCities(regions: readonly Region[]) {
  const cities = regions.flatMap((region) => (region.childRegions?.length ? region.childRegions : [region]))
  return letters.map((letter) => ({
    letter,
    cities: cities
      .filter(({ nameCn }) => nameCn === letter)
      .map(({ id, code, name, parentCode, fullPath }): City => ({ id, code, name, parentCode, fullPath })),
  }))
}
