import { lookingFor } from '../core/lookingFor'
import { regions } from './regions'

export interface Point {
  longitude: number
  latitude: number
}

interface City extends Point {
  name: string
  code: string
}

/** Where a phone may be found: the nearest of these is its city. */
const cities: City[] = [
  { name: '上海市', code: '310000', longitude: 121.3027, latitude: 31.1909 },
  { name: '北京市', code: '110000', longitude: 116.4074, latitude: 39.9042 },
  { name: '广州市', code: '440100', longitude: 113.3627, latitude: 23.1016 },
  { name: '深圳市', code: '440300', longitude: 114.0596, latitude: 22.5354 },
  { name: '成都市', code: '510100', longitude: 104.0668, latitude: 30.5728 },
  { name: '杭州市', code: '330100', longitude: 120.2103, latitude: 30.2469 },
  { name: '南京市', code: '320100', longitude: 118.7969, latitude: 32.0603 },
  { name: '武汉市', code: '420100', longitude: 114.3055, latitude: 30.5928 },
  { name: '西安市', code: '610100', longitude: 108.9398, latitude: 34.3416 },
  { name: '郑州市', code: '410100', longitude: 113.6253, latitude: 34.7466 },
  { name: '洛阳市', code: '410300', longitude: 112.454, latitude: 34.6197 },
]
const shanghai = cities[0] as City

/** Around the convention centre: name, address, metres to the east and north of it. */
const hallPlaces: [name: string, address: string, east: number, north: number][] = [
  ['国家会展中心(上海)', '崧泽大道333号', 0, 0],
  ['国家会展中心(上海)4.1馆', '崧泽大道333号北厅', 210, 160],
  ['国家会展中心(上海)5.2馆', '崧泽大道333号西厅', -260, 90],
  ['国家会展中心(地铁站)', '2号线;17号线', 330, -240],
  ['虹桥天地', '申长路688号', 1450, 320],
  ['上海虹桥站', '申贵路1500号', 1720, 540],
  ['蟠龙天地', '蟠鼎路123弄', -1100, -620],
  ['虹桥国际展汇', '申虹路958号', 1280, -150],
  ['国展中心广场美食街', '盈港东路168号', 180, -330],
  ['徐泾东集合点(喷泉旁)', '盈港东路与诸光路交叉口', -380, -260],
  ['诸光路停车场', '诸光路1588弄', -560, 140],
  ['谷子星球(国展店)', '诸光路1588弄2楼', -540, 190],
  ['白日梦动漫书店', '盈港东路188号', 90, -410],
  ['全季酒店(国展中心店)', '诸光路1355号', -620, 380],
  ['桔子酒店(徐泾东店)', '徐民东路198号', -830, -480],
  ['便利蜂(国展北门店)', '涞港路111号', 150, 430],
  ['青浦区徐泾镇人民政府', '振泾路1号', -2400, -1350],
  ['西郊公园', '虹桥路2381号', 5200, 900],
  ['上海市人民政府', '人民大道200号', 16200, 4400],
  ['静安大悦城', '西藏北路166号', 15900, 5600],
  ['百联ZX创趣场', '南京东路340号', 17300, 4900],
  ['上海世博展览馆', '国展路1099号', 18100, -400],
]

/** What every city has. */
const cityPlaces = ['人民政府', '国际会展中心', '图书馆', '博物馆', '火车站', '人民公园', '动漫产业园', '大剧院']

const metresNorth = 111_320
const eastScale = ({ latitude }: Point) => metresNorth * Math.cos((latitude * Math.PI) / 180)

const moved = (from: Point, east: number, north: number): Point => ({
  longitude: from.longitude + east / eastScale(from),
  latitude: from.latitude + north / metresNorth,
})

const metresBetween = (a: Point, b: Point) =>
  Math.round(Math.hypot((a.longitude - b.longitude) * eastScale(a), (a.latitude - b.latitude) * metresNorth))

const location = ({ longitude, latitude }: Point) => `${longitude.toFixed(6)},${latitude.toFixed(6)}`

export const cityAt = (point: Point) =>
  cities.reduce((nearest, city) => (metresBetween(point, city) < metresBetween(point, nearest) ? city : nearest))

/** A city that nobody described has the usual places, somewhere. */
function placesOf(cityName: string) {
  const city = cities.find(({ name }) => name === cityName)
  if (city === shanghai) {
    return hallPlaces.map(([name, address, east, north]) => ({ name, address, point: moved(city, east, north) }))
  }
  return cityPlaces.map((kind, index) => ({
    name: `${cityName}${kind}`,
    address: `人民路${index * 26 + 8}号`,
    point: city && moved(city, index * 420 - 1300, (index % 3) * 650 - 500),
  }))
}

/** The words may name the city too; its town hall stands for everything around it. */
function search(words: string, cityName: string) {
  const wanted = words.replace(cityName, '').trim()
  const places = placesOf(cityName)
  const isWanted = lookingFor(wanted)
  return wanted === '政府' ? places : places.filter(({ name, address }) => isWanted(`${name}${address}`))
}

export const placesNamed = (words: string, cityName = shanghai.name) =>
  search(words, cityName).map(({ point, ...place }) => ({ ...place, location: point ? location(point) : '' }))

/** Nearest first. */
export function placesNear(here: Point, words: string) {
  const city = cityAt(here)
  return search(words, city.name)
    .map(({ point = city, ...place }) => ({ ...place, location: location(point), metres: metresBetween(here, point) }))
    .sort((a, b) => a.metres - b.metres)
    .map(({ metres, ...place }) => ({ ...place, distance: String(metres) }))
}

export const provinceOf = (code: string) =>
  regions.find((province) => province.code.slice(0, 2) === code.slice(0, 2))?.name ?? ''
