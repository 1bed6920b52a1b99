/** What was drawn, as a picture's content: a PNG unless said otherwise. */
export const canvasBlob = (canvas: HTMLCanvasElement, type?: string, quality?: number) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      (content) => (content ? resolve(content) : reject(new Error('The canvas gave no picture'))),
      type,
      quality,
    ),
  )

/** The usual way to send a photo: drawn as small as it may be. */
export function drawPhoto(width: number, height: number, draw: (pen: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const pen = canvas.getContext('2d')!
  // What shows through a PNG would turn black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  draw(pen)
  return canvasBlob(canvas, 'image/jpeg', 0.8)
}
