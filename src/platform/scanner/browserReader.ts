/*
 * Finds codes with the `BarcodeDetector` of the browser, in the live camera or in a picked
 * picture. The reader is made only if the browser knows at least one wanted format. Starting it
 * opens the camera and begins a loop that looks at the video and passes on the texts found, until
 * stopping ends the timer and the camera. A stopped reader can't be started again.
 */
import { fileOf } from '../files'
import type { CodeKind, CodeReader } from '.'

interface Detector {
  detect(source: CanvasImageSource | Blob): Promise<{ rawValue: string }[]>
}

const formats: Record<CodeKind, string[]> = {
  qr: ['qr_code'],
  bar: ['code_128', 'code_39', 'code_93', 'codabar', 'ean_13', 'ean_8', 'itf', 'upc_a', 'upc_e'],
}

/** Reads codes by a browser's own means. Undefined in browsers that can't. */
export async function createReader(kinds: readonly CodeKind[]): Promise<CodeReader | undefined> {
  const { BarcodeDetector } = globalThis as unknown as {
    BarcodeDetector?: { new (options: { formats: string[] }): Detector; getSupportedFormats(): Promise<string[]> }
  }
  const known = (await BarcodeDetector?.getSupportedFormats()) ?? []
  const wanted = kinds.flatMap((kind) => formats[kind]).filter((format) => known.includes(format))
  if (!BarcodeDetector || !wanted.length) return undefined
  const detector = new BarcodeDetector({ formats: wanted })
  async function read(source: CanvasImageSource | Blob) {
    // A picture that can't be examined counts as one without codes, so the loop goes on.
    const codes = await detector.detect(source).catch(() => [])
    return codes.map(({ rawValue }) => rawValue).filter(Boolean)
  }

  let camera: MediaStream | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let stopped = false

  function stop() {
    stopped = true
    clearTimeout(timer)
    camera?.getTracks().forEach((track) => track.stop())
  }

  return {
    async start(video, found) {
      camera = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
      // Stopped while the user was being asked, `stop` had no camera to end yet; now it has.
      if (stopped) return stop()
      video.srcObject = camera
      await video.play()
      async function look() {
        const texts = await read(video)
        if (stopped) return
        // Set only after a read has ended, so reads never overlap, and before `found`, so that a
        // `stop` called in there clears it.
        timer = setTimeout(look, 200)
        if (texts.length) found(texts)
      }
      void look()
    },
    stop,
    readPicture: (path) => read(fileOf(path)!),
  }
}
