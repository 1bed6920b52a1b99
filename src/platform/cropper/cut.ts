import { drawPhoto } from '../canvasBlob'
import type { Placement } from '../fingers'

interface Size {
  width: number
  height: number
}

const margin = 24
/** A face is loaded with every card that shows it, and stands there as small as a thumbnail. */
const shortSide = 720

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
  const shrink = Math.min(1, shortSide / Math.min(width, height))
  const size = [Math.round(width * shrink), Math.round(height * shrink)] as const
  return drawPhoto(...size, (pen) => pen.drawImage(image, left, top, width, height, 0, 0, ...size))
}
