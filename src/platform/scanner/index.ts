import { openLayer } from '../layer'
import { nativePlugin } from '../nativePlugin'

export type CodeKind = 'qr' | 'bar'

export interface ScanOptions {
  /** Both when nothing is said. */
  kinds?: readonly CodeKind[]
  /** No picture from the album: who shows a code must be here. */
  cameraOnly?: boolean
}

interface ScannerPlugin {
  /** `text` is missing when the user leaves the scanner. */
  scan(options: Required<ScanOptions>): Promise<{ text?: string }>
}

const native = /* @__PURE__ */ nativePlugin<ScannerPlugin>('PelluScanner')

/** The text of the code that the user holds before the camera; undefined when the user leaves. Rejects on failure. */
export async function scanCode({ kinds = ['qr', 'bar'], cameraOnly = false }: ScanOptions = {}) {
  if (__PHONE__) return (await native.call('scan', { kinds, cameraOnly })).text
  const { default: CodeScanner } = await import('./CodeScanner.vue')
  return openLayer<string>(CodeScanner, { kinds, cameraOnly })
}
