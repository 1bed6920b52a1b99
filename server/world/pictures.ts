import { readFileSync } from 'node:fs'

const sizes = JSON.parse(readFileSync(new URL('../pictures/sizes.json', import.meta.url), 'utf8')) as Record<
  string,
  [width: number, height: number]
>

/** The address tells the size, so that a card has its height before the picture arrives. */
export function pictureAddress(name: string) {
  const [width, height] = sizes[name] ?? []
  return `/app/pictures/${name}${width ? `?w=${width}&h=${height}` : ''}`
}
