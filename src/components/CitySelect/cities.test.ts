import { expect, test } from 'vitest'
import type { Region } from '@/api/region'
import { indexCities } from './cities'

const region = (name: string, nameCn: string, childRegions?: Region[]): Region => ({
  id: name,
  code: '1',
  parentCode: '1',
  fullPath: name,
  name,
  nameCn,
  childRegions,
})

test('municipalities stand for themselves, provinces only through their cities', () => {
  const index = indexCities([
    region('北京市', 'B', []),
    region('河南省', 'H', [region('洛阳市', 'L'), region('郑州市', 'Z'), region('漯河市', 'L')]),
    region('无名', 'I'),
    region('小写', 'b'),
  ])
  expect(index).toHaveLength(25)
  const filled = index.filter(({ cities }) => cities.length)
  expect(filled.map(({ letter, cities }) => [letter, ...cities.map(({ name }) => name)])).toEqual([
    ['B', '北京市'],
    ['L', '洛阳市', '漯河市'],
    ['Z', '郑州市'],
  ])
})
