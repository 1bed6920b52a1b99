/** Small tools that every drawing shares: chance that repeats, colours, and a few shapes. */

/** Chance that gives the same drawing for the same seed. */
export function dice(seed) {
  let state = Math.imul(seed + 1, 0x9e3779b1)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  return {
    between: (low, high) => low + next() * (high - low),
    pick: (list) => list[Math.floor(next() * list.length)],
    chance: (share) => next() < share,
  }
}

/** A colour is [hue, saturation, lightness]; `tone` makes it lighter or darker and turns shades a little cooler. */
export const paint = ([hue, saturation, light]) => `hsl(${hue} ${saturation}% ${light}%)`
export const tone = ([hue, saturation, light], change) => [
  hue + (change < 0 ? 6 : -6),
  saturation,
  Math.max(4, Math.min(98, light + change)),
]

let count = 0
/** A name for a gradient or clip that nothing else in the picture uses. */
export const unique = (name) => `${name}${++count}`

export const times = (number, make) => Array.from({ length: number }, (_, index) => make(index)).join('')
export const place = (x, y, scale, inner, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${inner}</g>`
export const mirror = (inner) => `<g transform="scale(-1 1)">${inner}</g>`

/** A gradient from top to bottom (or along `direction`) and the fill that uses it. */
export function blend(colours, direction = 'x2="0" y2="1"') {
  const id = unique('blend')
  const stops = colours.map((colour, at) => `<stop offset="${at / (colours.length - 1)}" stop-color="${colour}"/>`)
  return { fill: `url(#${id})`, defs: `<linearGradient id="${id}" ${direction}>${stops.join('')}</linearGradient>` }
}

export function starPath(radius, points = 5, inner = 0.5) {
  const corner = (at) => {
    const reach = at % 2 ? radius * inner : radius
    const angle = (Math.PI / points) * at
    return `${(reach * Math.sin(angle)).toFixed(1)} ${(-reach * Math.cos(angle)).toFixed(1)}`
  }
  return `M${Array.from({ length: points * 2 }, (_, at) => corner(at)).join('L')}z`
}
export const star = (x, y, radius, colour = '#ffcf5c') =>
  `<path transform="translate(${x} ${y})" d="${starPath(radius)}" fill="${colour}" stroke="${colour}" stroke-width="${radius / 4}" stroke-linejoin="round"/>`
export const heart = (x, y, size, colour = '#f17ba8') =>
  place(
    x,
    y,
    size / 20,
    `<path d="M0 9C-14 0-11-10-5-10-2-10 0-7 0-5 0-7 2-10 5-10 11-10 14 0 0 9z" fill="${colour}"/>`,
  )
export const sparkle = (x, y, size, colour = '#fff') =>
  place(x, y, size / 10, `<path d="M0-10C1-2 2-1 10 0 2 1 1 2 0 10-1 2-2 1-10 0-2-1-1-2 0-10z" fill="${colour}"/>`)
