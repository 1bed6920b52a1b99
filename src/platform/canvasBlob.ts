/** What was drawn, as a picture's content: a PNG unless said otherwise. */
export const canvasBlob = (canvas: HTMLCanvasElement, type?: string, quality?: number) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      (content) => (content ? resolve(content) : reject(new Error('The canvas gave no picture'))),
      type,
      quality,
    ),
  )
