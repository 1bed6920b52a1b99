import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { findCity, spotsAround, spotsByKeyword, type Spot } from '@/api/map'
import { wholeCountry } from '@/components/CitySelect/cities'
import { getLocation } from '@/platform/location'
import { distanceText } from './distanceText'
import { useSpots } from './useSpots'

vi.mock('@/platform/location')
vi.mock('@/api/map')

const here = { longitude: 121.3, latitude: 31.19 }
const spot = (name: string): Spot => ({ name, address: '', location: '121.3,31.2' })
const nearby = [spot('国家会展中心')]
const located = vi.fn()
const scope = () => effectScope().run(() => useSpots(located))!
const names = (picker: ReturnType<typeof useSpots>) => picker.spots.value.map(({ name }) => name)

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.mocked(getLocation).mockResolvedValue(here)
  vi.mocked(findCity).mockResolvedValue({ name: '上海市', code: '310000' })
  vi.mocked(spotsAround).mockResolvedValue(nearby)
  vi.mocked(spotsByKeyword).mockImplementation(async (words) => [spot(words)])
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('starts with the spots around the phone and tells its region', async () => {
  const picker = scope()
  await vi.runAllTimersAsync()
  expect(names(picker)).toEqual(['国家会展中心'])
  expect(picker.city.value.name).toBe('上海市')
  expect(located).toHaveBeenCalledWith({ name: '上海市', code: '310000' })
})

test('a burst of letters costs one search, and clearing them brings the nearby spots back for good', async () => {
  const picker = scope()
  await vi.runAllTimersAsync()
  for (const text of ['公', '公园']) picker.type(text)
  await vi.runAllTimersAsync()
  expect(spotsByKeyword).toHaveBeenCalledOnce()
  expect(names(picker)).toEqual(['公园'])

  picker.type('展')
  picker.type('')
  await vi.runAllTimersAsync()
  expect(spotsByKeyword).toHaveBeenCalledOnce()
  expect(names(picker)).toEqual(['国家会展中心'])
})

test('a slow answer to an older search changes nothing', async () => {
  const picker = scope()
  await vi.runAllTimersAsync()
  let answer!: (spots: Spot[]) => void
  vi.mocked(spotsByKeyword).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  picker.type('旧')
  await vi.advanceTimersByTimeAsync(500)
  picker.type('新')
  await vi.advanceTimersByTimeAsync(500)
  answer([spot('旧')])
  await vi.runAllTimersAsync()
  expect(names(picker)).toEqual(['新'])
})

test('without a position nothing is searched around it, and no distance is shown', async () => {
  vi.mocked(getLocation).mockRejectedValue(new Error('denied'))
  const picker = scope()
  await vi.runAllTimersAsync()
  picker.type('公园')
  await vi.runAllTimersAsync()
  expect(names(picker)).toEqual(['公园'])
  expect(distanceText(picker.spots.value[0]!, picker.position.value)).toBe('')
  picker.type('')
  await vi.runAllTimersAsync()
  expect(picker.spots.value).toEqual([])
  expect(spotsAround).not.toHaveBeenCalled()
})

test('whoever comes back to their own city looks for the same words around them', async () => {
  const picker = scope()
  await vi.runAllTimersAsync()
  picker.type('漫展')
  picker.chooseCity({ name: '成都市', code: '510100' })
  await vi.runAllTimersAsync()
  expect(spotsByKeyword).toHaveBeenLastCalledWith('漫展', '成都市')
  picker.chooseCity({ name: '上海市', code: '310000' })
  await vi.runAllTimersAsync()
  expect(spotsAround).toHaveBeenLastCalledWith(here, '漫展')
  expect(names(picker)).toEqual(['国家会展中心'])
})

test('another city is searched by its name, the whole country without a region', async () => {
  const picker = scope()
  await vi.runAllTimersAsync()
  picker.chooseCity({ name: '成都市', code: '510100' })
  await vi.runAllTimersAsync()
  expect(spotsByKeyword).toHaveBeenLastCalledWith('成都市政府', '成都市')
  picker.chooseCity(wholeCountry)
  picker.type('漫展')
  await vi.runAllTimersAsync()
  expect(spotsByKeyword).toHaveBeenLastCalledWith('漫展', undefined)
  expect(picker.city.value).toEqual({ name: '全国', code: '510100' })
})

test.each([
  [850, '850米'],
  ['999.6', '1000米'],
  [1000, '1.00千米'],
  ['1250', '1.25千米'],
  [undefined, '1.11千米'],
])('a spot %s m away reads "%s"', (distance, text) => {
  expect(distanceText({ ...spot(''), distance }, here)).toBe(text)
})
