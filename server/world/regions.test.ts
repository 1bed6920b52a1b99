import { expect, test } from 'vitest'
import type { Region } from '../../src/api/region'
import { regionGroups, regions } from './regions'

const withAllBelow = (region: Region): Region[] => [region, ...(region.childRegions ?? []).flatMap(withAllBelow)]
const all = regions.flatMap(withAllBelow)

test('every region has a code of its own and an initial that the city index offers', () => {
  expect(new Set(all.map(({ code }) => code)).size).toBe(all.length)
  expect(all.filter(({ code, nameCn }) => !/^\d{6}$/.test(code) || !/^[A-HJ-Z]$/.test(nameCn))).toEqual([])
})

test('municipalities are cities themselves, other provinces list theirs', () => {
  const province = (name: string) => regions.find((one) => one.name === name)
  expect(province('北京市')).toMatchObject({ code: '110000', nameCn: 'B' })
  expect(province('北京市')?.childRegions).toBeUndefined()
  expect(province('河南省')?.childRegions).toContainEqual(
    expect.objectContaining({ code: '410300', name: '洛阳市', nameCn: 'L', parentCode: '410000' }),
  )
})

test('every province belongs to one of the seven groups', () => {
  const grouped = regionGroups.flatMap(({ regionDto }) => regionDto.map(({ code }) => code))
  expect(grouped.sort()).toEqual(regions.map(({ code }) => code).sort())
})
