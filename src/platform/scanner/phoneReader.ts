/*
 * Scans with the phone's own camera through the ML Kit plugin, and reads picked pictures with the
 * same formats. Starting registers a listener, opens the camera and only then clears the page;
 * stopping undoes all of it. The `stopped` flag ties the two together, since a stop may come while
 * the start is still waiting.
 */
import { BarcodeFormat, BarcodeScanner, type Barcode } from '@capacitor-mlkit/barcode-scanning'
import { fileOf } from '../files'
import { lendFile } from '../nativeFiles'
import type { CodeKind, CodeReader } from '.'

const formats: Record<CodeKind, BarcodeFormat[]> = {
  qr: [BarcodeFormat.QrCode],
  bar: [
    BarcodeFormat.Code128,
    BarcodeFormat.Code39,
    BarcodeFormat.Code93,
    BarcodeFormat.Codabar,
    BarcodeFormat.Ean13,
    BarcodeFormat.Ean8,
    BarcodeFormat.Itf,
    BarcodeFormat.UpcA,
    BarcodeFormat.UpcE,
  ],
}

/**
 * Falls back to the display text when the raw one is empty, and drops codes that have neither.
 */
const textsIn = (codes: Barcode[]) => codes.map((code) => code.rawValue || code.displayValue).filter(Boolean)

/** The phone shows its camera behind the web view, which has to be clear meanwhile. */
const clearPage = (clear: boolean) => document.documentElement.classList.toggle('camera-behind', clear)

export async function createReader(kinds: readonly CodeKind[]): Promise<CodeReader> {
  const options = { formats: kinds.flatMap((kind) => formats[kind]) }
  let stopped = false

  async function openCamera() {
    try {
      await BarcodeScanner.startScan(options)
    } catch (error) {
      // Asked only after a failure, to tell a refusal from other trouble: callers recognise a
      // refusal by the name `NotAllowedError`, other errors pass unchanged.
      const { camera } = await BarcodeScanner.checkPermissions()
      throw camera === 'denied' ? new DOMException('The camera was refused', 'NotAllowedError') : error
    }
  }

  async function stop() {
    // Set before the first await, so that codes arriving while the plugin is still stopping are no
    // longer reported.
    stopped = true
    clearPage(false)
    await BarcodeScanner.removeAllListeners()
    await BarcodeScanner.stopScan()
  }

  return {
    async start(_video, found) {
      // Listening begins before the scan, so the first codes can't be missed.
      await BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) => {
        const texts = textsIn(barcodes)
        if (texts.length && !stopped) found(texts)
      })
      // It asks for the camera first, and the user may have left by the time that is answered.
      await openCamera()
      if (stopped) await stop()
      else clearPage(true)
    },
    stop,
    readPicture: (path) =>
      lendFile(fileOf(path)!, 'codes', async (copy) =>
        textsIn((await BarcodeScanner.readBarcodesFromImage({ ...options, path: copy })).barcodes),
      ),
  }
}
