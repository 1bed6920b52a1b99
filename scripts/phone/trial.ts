import { loadEnv } from 'vite'

/** A backend on one's own desk speaks `http:`, which phones refuse unless told otherwise. */
export const isTrial = !!loadEnv('phone', process.cwd()).VITE_SERVER_ORIGIN?.startsWith('http:')
