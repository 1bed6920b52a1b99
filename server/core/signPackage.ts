import { sign, type KeyObject } from 'node:crypto'

/** What an update package's answer carries beside it, so that the app takes it. */
export const signPackage = (bytes: Uint8Array, key: KeyObject) =>
  sign('sha256', bytes, { key, dsaEncoding: 'ieee-p1363' }).toString('base64')
