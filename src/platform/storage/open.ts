import { loadStorage } from '.'

/** Opens this device's storage. A browser that refuses its database (a private window) keeps everything in memory. */
export async function openStorage() {
  try {
    await loadStorage(
      await (__PHONE__
        ? import('./phoneBackend').then((module) => module.phoneBackend())
        : import('./browserBackend').then((module) => module.browserBackend())),
    )
  } catch (error) {
    console.warn('Nothing will be kept after this run', error)
  }
}
