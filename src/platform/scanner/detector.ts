/*
 * Builds a function that returns the text of the first code in a picture, using the browser's
 * `BarcodeDetector` for those wanted formats that it supports.
 */
import type { CodeKind } from '.'

interface Detector {
  detect(source: CanvasImageSource | Blob): Promise<{ rawValue: string }[]>
}

const formats: Record<CodeKind, string[]> = {
  qr: ['qr_code'],
  bar: ['code_128', 'code_39', 'code_93', 'codabar', 'ean_13', 'ean_8', 'itf', 'upc_a', 'upc_e'],
}

/** Reads codes in pictures. Undefined in browsers that can't. */
export async function createDetector(kinds: readonly CodeKind[]) {
  const { BarcodeDetector } = globalThis as unknown as {
    BarcodeDetector?: { new (options: { formats: string[] }): Detector; getSupportedFormats(): Promise<string[]> }
  }
  const known = (await BarcodeDetector?.getSupportedFormats()) ?? []
  const wanted = kinds.flatMap((kind) => formats[kind]).filter((format) => known.includes(format))
  if (!BarcodeDetector || !wanted.length) return undefined
  const detector = new BarcodeDetector({ formats: wanted })
  // Undefined when the picture holds no code; a failing `detect` rejects to the caller. Of several
  // codes only the first counts.
  return async (source: CanvasImageSource | Blob) => (await detector.detect(source))[0]?.rawValue
}
