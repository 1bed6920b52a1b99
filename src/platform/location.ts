import { platformName } from './device'

export interface Position {
  longitude: number
  latitude: number
}

const options = { enableHighAccuracy: false, timeout: 10000, maximumAge: 60000 }

/**
 * Where the phone is. Rejects when the user or the system refuses.
 * On Android the plugin needs Google's services, which many phones lack; the web view does without them.
 */
export async function getLocation(): Promise<Position> {
  const { coords } =
    __PHONE__ && platformName() === 'ios'
      ? await import('@capacitor/geolocation').then(({ Geolocation }) => Geolocation.getCurrentPosition(options))
      : await new Promise<GeolocationPosition>((resolve, reject) =>
          navigator.geolocation.getCurrentPosition(resolve, reject, options),
        )
  return { longitude: coords.longitude, latitude: coords.latitude }
}
