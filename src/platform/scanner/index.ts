import { openLayer } from '../layer'

export type CodeKind = 'qr' | 'bar'

interface ScanOptions {
  /** Both when nothing is said. */
  kinds?: readonly CodeKind[]
  /** No picture from the album: who shows a code must be here. */
  cameraOnly?: boolean
}

export interface CodeReader {
  /**
   * Shows in the video, or behind the page, what the camera sees, and tells of the codes in it until it is stopped.
   * Rejects without a camera: with a `NotAllowedError` where the user has refused it.
   */
  start(video: HTMLVideoElement, found: (texts: string[]) => void): Promise<void>
  stop(): void | Promise<void>
  /** The codes in a picture that the user picked. */
  readPicture(path: string): Promise<string[]>
}

/** The text of the code that the user holds before the camera; undefined when the user leaves. */
export async function scanCode({ kinds = ['qr', 'bar'], cameraOnly = false }: ScanOptions = {}) {
  const { default: CodeScanner } = await import('./CodeScanner.vue')
  return openLayer<string>(CodeScanner, { kinds, cameraOnly })
}
