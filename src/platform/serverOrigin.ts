/** Settings are often copied from an address bar: with the "/" at its end, every path would begin with two. */
export const originIn = (setting: string | undefined) => setting?.replace(/\/+$/, '')

/** The server's origin; a browser build is served by the backend's own host unless told otherwise. */
export const serverOrigin =
  originIn(import.meta.env.VITE_SERVER_ORIGIN) || globalThis.location?.origin || 'http://localhost:5173'
