import type { StallCode } from '@/api/booth'

/** The text of a code that a stall shows. Who scans it tells by `orderType` where it belongs. */
export const stallQrPayload = (code: StallCode) => JSON.stringify({ orderType: 'stall', ...code })

/** What a scanned text says, whole: the server judges it. Nothing where it is no code of this app. */
export function readStallCode(text: string): StallCode | undefined {
  try {
    const payload = JSON.parse(text) as StallCode | null
    return payload?.code ? payload : undefined
  } catch {
    return undefined
  }
}
