import { anyone, route, type Call } from '../core'
import { cityAt, placesNamed, placesNear, provinceOf, type Point } from '../world/places'

// The outside map service, in its own form: no envelope, no session.

const pageSize = 20

const readPoint = (text = ''): Point | undefined => {
  const [longitude, latitude] = text.split(',').map(Number)
  return Number.isFinite(longitude) && Number.isFinite(latitude)
    ? { longitude: longitude as number, latitude: latitude as number }
    : undefined
}

const refused = () => Response.json({ status: '0', info: 'INVALID_PARAMS', infocode: '20000' })
const found = (answer: object) => Response.json({ status: '1', info: 'OK', infocode: '10000', ...answer })

const ask = (path: string, answer: (query: Record<string, string>) => Response) =>
  route(path, anyone, ({ query }: Pick<Call, 'query'>) => answer(query), { method: 'GET' })

ask('/map/v3/geocode/regeo', ({ location }) => {
  const point = readPoint(location)
  if (!point) return refused()
  const { name, code } = cityAt(point)
  const province = provinceOf(code)
  // A municipality is its own province, and the service names it only there.
  return found({ regeocode: { addressComponent: { city: name === province ? [] : name, adcode: code, province } } })
})

ask('/map/v5/place/around', ({ location, keywords = '' }) => {
  const point = readPoint(location)
  return point ? found({ pois: placesNear(point, keywords).slice(0, pageSize) }) : refused()
})

ask('/map/v5/place/text', ({ keywords = '', region }) =>
  found({ pois: placesNamed(keywords, region || undefined).slice(0, pageSize) }),
)
