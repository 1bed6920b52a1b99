import { readdirSync, readFileSync } from 'node:fs'

/** The markup between an SVG file's outer tags. */
export const inside = (svg) => svg.slice(svg.indexOf('>') + 1, svg.lastIndexOf('</svg>')).trim()

const folder = new URL('mascot/', import.meta.url)
const parts = Object.fromEntries(
  readdirSync(folder).map((file) => [file.replace('.svg', ''), inside(readFileSync(new URL(file, folder), 'utf8'))]),
)

/** Gives a drawing the mascot's parts that it names: `<use href="#head"/>`. */
export function withMascot(svg) {
  const used = Object.keys(parts).filter((name) => svg.includes(`"#${name}"`))
  if (!used.length) return svg
  const start = svg.indexOf('>') + 1
  return `${svg.slice(0, start)}<defs>${used.map((name) => `<g id="${name}">${parts[name]}</g>`).join('')}</defs>${svg.slice(start)}`
}

/** The mascot's head in one of its moods, in a box of 128 x 128. */
export const pellu = (eyes = 'open', mouth = 'smile') =>
  `<use href="#head"/><use href="#eyes-${eyes}"/><use href="#mouth-${mouth}"/><use href="#star"/>`
