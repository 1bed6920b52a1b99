/** A picture's own size in px, where its address tells it ("…/cover.webp?w=720&h=960"), so that its place is kept free. */
export function pictureSizeOf(address: string) {
  const [, width, height] = /[?&]w=(\d+)&h=(\d+)/.exec(address) ?? []
  return Number(width) && Number(height) ? { width: Number(width), height: Number(height) } : undefined
}
