interface PictureSize {
  width: number
  height: number
}

/** A picture's own size in px, where its address tells it ("…/cover.webp?w=720&h=960"), so that its place is kept free. */
export function pictureSizeOf(address: string): PictureSize | undefined {
  const [, width, height] = /[?&#]w=(\d+)&h=(\d+)/.exec(address) ?? []
  return Number(width) && Number(height) ? { width: Number(width), height: Number(height) } : undefined
}

/** Tells the size behind the "#", which no server ever sees. */
export const withPictureSize = (address: string, { width, height }: PictureSize) =>
  pictureSizeOf(address) || address.includes('#') ? address : `${address}#w=${width}&h=${height}`
