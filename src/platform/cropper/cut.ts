import { canvasBlob } from '../canvasBlob'
import type { Placement } from '../fingers'

interface Size {
  width: number
  height: number
}

const margin = 24
/** Enough for a phone's whole width; a larger PNG only makes the upload slow. */
const longestSide = 1080

/** The largest frame of a shape that leaves a margin on the stage. */
export function frameFor(ratio: number, stageWidth: number, stageHeight: number): Size {
  const width = Math.min(stageWidth - 2 * margin, (stageHeight - 2 * margin) * ratio)
  return { width, height: width / ratio }
}

/** The part of the picture, in its own px, that lies beneath the frame. */
export function cutArea(picture: Size, frame: Size, { scale, x, y }: Placement) {
  const width = frame.width / scale
  const height = frame.height / scale
  return {
    left: (picture.width - width) / 2 - x / scale,
    top: (picture.height - height) / 2 - y / scale,
    width,
    height,
  }
}

export function cutPicture(image: HTMLImageElement, picture: Size, frame: Size, placement: Placement): Promise<Blob> {
  const { left, top, width, height } = cutArea(picture, frame, placement)
  const shrink = Math.min(1, longestSide / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * shrink)
  canvas.height = Math.round(height * shrink)
  canvas.getContext('2d')!.drawImage(image, left, top, width, height, 0, 0, canvas.width, canvas.height)
  return canvasBlob(canvas)
}
