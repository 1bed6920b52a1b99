/** Where the pictures play. Every place fills `w` by `h` and is a little different for each `luck` (see dice). */
import { blend, heart, paint, place, sparkle, star, times, tone } from './paint.mjs'

const ground = (w, h, colours, direction) => {
  const sky = blend(colours, direction)
  return `<defs>${sky.defs}</defs><rect width="${w}" height="${h}" fill="${sky.fill}"/>`
}
const cloud = (x, y, size, colour = '#fff') =>
  place(x, y, size / 100, `<path d="M-50 18C-70 18-72-8-50-10-48-34-16-40-6-22 6-38 36-32 34-10 58-14 62 18 42 18z" fill="${colour}"/>`) // prettier-ignore
const lights = (luck, w, h, number, colours, size = 1) =>
  times(number, () => `<circle cx="${luck.between(0, w)}" cy="${luck.between(0, h)}" r="${luck.between(4, 26) * size}" fill="${luck.pick(colours)}" opacity="${luck.between(0.12, 0.5)}"/>`) // prettier-ignore

/** A convention hall: trusses, hanging banners and rows of booths that run to the back. */
export function hall(w, h, luck) {
  const [x, y] = [w * luck.between(0.4, 0.6), h * 0.47]
  const colours = ['#ff9fc0', '#8fb8ff', '#b6a3fb', '#ffd27d', '#86dcc9']
  const booth = (side, near) => {
    const edge = side < 0 ? 0 : w
    const at = (depth) => edge + (x - edge) * depth
    const [front, rear] = [near, near + 0.2]
    const top = (depth, rise) => y - h * rise * (1 - depth)
    const floor = (depth) => y + h * 0.34 * (1 - depth)
    const colour = luck.pick(colours)
    return `<path d="M${at(front)} ${top(front, 0.22)}L${at(rear)} ${top(rear, 0.22)}V${floor(rear)}L${at(front)} ${floor(front)}z" fill="#fff" opacity=".92"/>
      <path d="M${at(front)} ${top(front, 0.3)}L${at(rear)} ${top(rear, 0.3)}V${top(rear, 0.16)}L${at(front)} ${top(front, 0.16)}z" fill="${colour}"/>
      <path d="M${at(front)} ${floor(front) - h * 0.13 * (1 - front)}L${at(rear)} ${floor(rear) - h * 0.13 * (1 - rear)}V${floor(rear)}L${at(front)} ${floor(front)}z" fill="${colour}" opacity=".55"/>
      ${times(6, (item) => {
        const depth = front + 0.03 + (item % 3) * 0.06
        const rise = item < 3 ? 0.1 : -0.02
        return `<path d="M${at(depth)} ${top(depth, rise)}L${at(depth + 0.04)} ${top(depth + 0.04, rise)}V${top(depth + 0.04, rise - 0.09)}L${at(depth)} ${top(depth, rise - 0.09)}z" fill="${luck.pick(colours)}" opacity=".8"/>`
      })}${star((at(front) + at(rear)) / 2, (top(front, 0.23) + top(rear, 0.23)) / 2, w * 0.022 * (1 - near), '#fff')}`
  }
  const rows = [0.72, 0.5, 0.28, 0.05].map((near) => booth(-1, near) + booth(1, near)).join('')
  const beams = times(
    7,
    (at) => `<path d="M${x} ${y - h * 0.1}L${(w / 6) * at * 1.4 - w * 0.2} 0" stroke="#c5d2f3" stroke-width="5"/>`,
  )
  const lamps = times(4, (at) => `<path d="M${w * 0.04 * (at + 1)} ${h * 0.035 * (at + 1)}H${w - w * 0.04 * (at + 1)}" stroke="#fff" stroke-width="${11 - at * 2}" stroke-linecap="round" stroke-dasharray="${w * 0.12} ${w * 0.06}"/>`) // prettier-ignore
  const banners = times(3, (at) => {
    const left = w * (0.2 + at * 0.25)
    const colour = luck.pick(colours)
    return `<path d="M${left} ${h * 0.1}h${w * 0.1}v${h * 0.15}l-${w * 0.05}-${h * 0.02}-${w * 0.05} ${h * 0.02}z" fill="${colour}"/>${heart(left + w * 0.05, h * 0.165, w * 0.045, '#fff')}`
  })
  return `${ground(w, h, ['#dfe8ff', '#f4f0ff', '#fff'])}${beams}${lamps}${banners}
    <path d="M0 ${h}L${x - w * 0.1} ${y}H${x + w * 0.1}L${w} ${h}z" fill="#dbe3f7"/><path d="M${w * 0.3} ${h}L${x - w * 0.03} ${y}H${x + w * 0.03}L${w * 0.7} ${h}z" fill="#eef2fd"/>${rows}
    ${lights(luck, w, h * 0.5, 10, ['#fff', '#ffe7a8'], 0.8)}`
}

/** Rooftops at night below a big moon. */
export function city(w, h, luck) {
  const row = (base, colour, tall) =>
    times(9, (at) => {
      const [left, width, height] = [(w / 8) * at - 20, w * luck.between(0.1, 0.15), h * luck.between(0.4, 1) * tall]
      const windows = times(Math.floor(height / 30), (line) =>
        times(3, (column) => luck.chance(0.55) ? `<rect x="${left + width * (0.16 + column * 0.26)}" y="${base - height + 16 + line * 28}" width="${width * 0.15}" height="13" rx="2" fill="${luck.pick(['#ffe29a', '#ffc5dc', '#a8d4ff'])}" opacity=".85"/>` : '')) // prettier-ignore
      return `<rect x="${left}" y="${base - height}" width="${width}" height="${h}" rx="5" fill="${colour}"/>${windows}`
    })
  return `${ground(w, h, ['#1e2358', '#51459c', '#b06ab8', '#ffb3b8'])}
    ${times(36, () => `<circle cx="${luck.between(0, w)}" cy="${luck.between(0, h * 0.5)}" r="${luck.between(0.8, 3)}" fill="#fff" opacity="${luck.between(0.4, 1)}"/>`)}
    <circle cx="${w * luck.pick([0.24, 0.76])}" cy="${h * 0.2}" r="${w * 0.13}" fill="#fff3cf"/>
    ${row(h * 0.86, '#4b3f8c', 0.42)}${row(h, '#2c2a66', 0.36)}${lights(luck, w, h, 14, ['#ffc5dc', '#ffe29a', '#9ec8ff'])}`
}

/** A bright beach with towers of cloud. */
export function sea(w, h, luck) {
  const line = h * 0.58
  return `${ground(w, h, ['#4fa3f2', '#8fd0fb', '#e3f7ff', '#fff'])}<circle cx="${w * 0.8}" cy="${h * 0.13}" r="${w * 0.08}" fill="#fff8d8"/>
    ${cloud(w * 0.2, line - 60, w * 0.5)}${cloud(w * 0.52, line - 34, w * 0.42, '#f2fbff')}${cloud(w * 0.88, line - 66, w * 0.56)}${cloud(w * luck.between(0.3, 0.6), h * 0.14, w * 0.22)}
    <rect y="${line}" width="${w}" height="${h}" fill="#3f9fe0"/><rect y="${line + h * 0.06}" width="${w}" height="${h}" fill="#5cc0ea"/><rect y="${line + h * 0.14}" width="${w}" height="${h}" fill="#8fe0ee"/>
    ${times(16, () => `<path d="M${luck.between(0, w)} ${luck.between(line + 8, line + h * 0.2)}h${luck.between(14, 60)}" stroke="#fff" stroke-width="3.5" stroke-linecap="round" opacity=".7"/>`)}
    <path d="M0 ${h * 0.82}Q${w * 0.3} ${h * 0.76} ${w * 0.55} ${h * 0.81}T${w} ${h * 0.78}V${h}H0z" fill="#fff"/><path d="M0 ${h * 0.84}Q${w * 0.3} ${h * 0.78} ${w * 0.55} ${h * 0.83}T${w} ${h * 0.8}V${h}H0z" fill="#ffe9c7"/>`
}

/** Cherry blossom over a soft hill. */
export function sakura(w, h, luck) {
  const bloom = (x, y, size) =>
    place(x, y, size, times(5, (at) => `<ellipse cy="-8" rx="6" ry="9" transform="rotate(${at * 72})" fill="${luck.pick(['#ffc4d8', '#ffd7e5', '#ffb0cb'])}"/>`) + '<circle r="3" fill="#f17ba8"/>') // prettier-ignore
  const branch = (flip) =>
    `<g transform="translate(${flip ? w : 0} 0) scale(${flip ? -1 : 1} 1)"><path d="M-10 ${h * 0.1}Q${w * 0.2} ${h * 0.12} ${w * 0.42} ${h * 0.04}M${w * 0.12} ${h * 0.11}Q${w * 0.22} ${h * 0.2} ${w * 0.34} ${h * 0.2}" stroke="#8a5a62" stroke-width="11" fill="none" stroke-linecap="round"/>
    ${times(34, () => bloom(luck.between(-10, w * 0.44), luck.between(0, h * 0.23), luck.between(1, 2.2)))}</g>`
  const petals = times(34, () => `<ellipse rx="11" ry="6" transform="translate(${luck.between(0, w)} ${luck.between(0, h)}) rotate(${luck.between(0, 180)})" fill="${luck.pick(['#ffb9d0', '#ffd9e6', '#fff'])}" opacity=".9"/>`) // prettier-ignore
  return `${ground(w, h, ['#a9d4ff', '#dcecff', '#ffeaf2'])}${cloud(w * 0.6, h * 0.32, w * 0.34)}
    <path d="M0 ${h * 0.72}Q${w * 0.4} ${h * 0.56} ${w} ${h * 0.7}V${h}H0z" fill="#ffd3e2"/><path d="M0 ${h * 0.82}Q${w * 0.6} ${h * 0.68} ${w} ${h * 0.82}V${h}H0z" fill="#bfe5c6"/>
    ${branch(false)}${luck.chance(0.6) ? branch(true) : ''}${petals}`
}

/** A concert: beams, a bright screen and confetti. */
export function stage(w, h, luck) {
  const colours = ['#ff8fc0', '#8fb2ff', '#ffe08a', '#9ff0e0', '#c9a6ff']
  const beam = blend(['#fff', '#ffffff00'])
  const beams = times(8, (at) => {
    const top = (w / 7) * at
    const foot = w / 2 + (top - w / 2) * -1.2 + luck.between(-60, 60)
    return `<path d="M${top - 8} 0h16L${foot + w * 0.12} ${h * 0.86}H${foot - w * 0.12}z" fill="${beam.fill}" opacity=".22"/>`
  })
  const confetti = times(60, () => `<rect width="${luck.between(6, 14)}" height="6" rx="2" transform="translate(${luck.between(0, w)} ${luck.between(0, h * 0.85)}) rotate(${luck.between(0, 180)})" fill="${luck.pick(colours)}"/>`) // prettier-ignore
  return `<defs>${beam.defs}</defs>${ground(w, h, ['#241a5c', '#5b3bb0', '#c154b4', '#ff9bb8'])}
    <circle cx="${w / 2}" cy="${h * 0.36}" r="${w * 0.36}" fill="#fff" opacity=".13"/><circle cx="${w / 2}" cy="${h * 0.36}" r="${w * 0.27}" fill="#fff" opacity=".16"/>
    ${beams}${star(w * 0.14, h * 0.2, w * 0.05, '#ffe08a')}${star(w * 0.87, h * 0.26, w * 0.065, '#ffb0d2')}${confetti}
    <ellipse cx="${w / 2}" cy="${h}" rx="${w * 0.62}" ry="${h * 0.12}" fill="#ffd9ef" opacity=".6"/>`
}

/** A fan's room: posters, a lit shelf, a plant. */
export function room(w, h, luck) {
  const wall = luck.pick([['#fff1e3', '#ffe1d3'], ['#e9efff', '#dbe4fd'], ['#f4edff', '#e7dcfd'], ['#e3f6f1', '#d0ece6']]) // prettier-ignore
  const poster = (x, y, colour, mark) =>
    `<g transform="translate(${x} ${y}) rotate(${luck.between(-4, 4)})"><rect width="${w * 0.17}" height="${w * 0.23}" rx="6" fill="#fff"/><rect x="7" y="7" width="${w * 0.17 - 14}" height="${w * 0.23 - 14}" rx="4" fill="${colour}"/>${mark(w * 0.085, w * 0.115, w * 0.05, '#fff')}</g>`
  const bulbs = times(12, (at) => `<circle cx="${(w / 11) * at}" cy="${h * 0.06 + Math.sin((at / 11) * Math.PI * 3) * h * 0.018}" r="7" fill="#ffe28f"/><circle cx="${(w / 11) * at}" cy="${h * 0.06 + Math.sin((at / 11) * Math.PI * 3) * h * 0.018}" r="17" fill="#ffe28f" opacity=".3"/>`) // prettier-ignore
  return `${ground(w, h, wall)}${poster(w * 0.06, h * 0.13, '#9cc0ff', star)}${poster(w * 0.27, h * 0.16, '#ffb3cd', heart)}${poster(w * 0.76, h * 0.12, '#bba9fa', sparkle)}
    <path d="M0 ${h * 0.06}Q${w / 4} ${h * 0.09} ${w / 2} ${h * 0.05}T${w} ${h * 0.06}" fill="none" stroke="#c9b8a8" stroke-width="2.5"/>${bulbs}
    <path d="M0 ${h * 0.8}H${w}V${h}H0z" fill="#f3d2ac"/><path d="M0 ${h * 0.8}H${w}v12H0z" fill="#fff" opacity=".7"/>
    <g transform="translate(${w * 0.9} ${h * 0.8})"><path d="M0-40C-60-70-50-130-20-150 0-120 6-90 0-40zM0-40C50-80 60-120 40-160 10-130-6-90 0-40z" fill="#7cc6a2"/><path d="M-34-46H34L26 30H-26z" fill="#fff"/></g>`
}

/** A tall window at sunset. */
export function sunset(w, h, luck) {
  const frame = (x) => `<rect x="${x}" width="12" height="${h * 0.74}" fill="#fff" opacity=".9"/>`
  return `${ground(w, h, ['#6f7fe0', '#c58be0', '#ff9f9f', '#ffd58f'])}<circle cx="${w * luck.between(0.3, 0.7)}" cy="${h * 0.5}" r="${w * 0.12}" fill="#fff2c6"/>
    ${cloud(w * 0.26, h * 0.3, w * 0.4, '#ffc3d3')}${cloud(w * 0.8, h * 0.42, w * 0.36, '#ffd9c2')}
    ${times(10, (at) => `<rect x="${(w / 9) * at - 20}" y="${h * luck.between(0.56, 0.66)}" width="${w * 0.12}" height="${h * 0.2}" fill="#8d6bb4"/>`)}
    ${frame(w * 0.3)}${frame(w * 0.7)}<rect y="${h * 0.3}" width="${w}" height="9" fill="#fff" opacity=".9"/><rect y="${h * 0.74}" width="${w}" height="${h}" fill="#f7d9c4"/><rect y="${h * 0.74}" width="${w}" height="16" fill="#fff"/>
    <path d="M0 0H${w * 0.16}Q${w * 0.2} ${h * 0.4} ${w * 0.08} ${h * 0.78}H0zM${w} 0H${w * 0.84}Q${w * 0.8} ${h * 0.4} ${w * 0.92} ${h * 0.78}H${w}z" fill="#fff" opacity=".72"/>`
}

/** A summer festival: lanterns and fireworks. */
export function festival(w, h, luck) {
  const burst = (x, y, size, colour) =>
    times(16, (at) => `<path transform="translate(${x} ${y}) rotate(${at * 22.5})" d="M0-${size * 0.3}V-${size}" stroke="${colour}" stroke-width="5" stroke-linecap="round" stroke-dasharray="${size * 0.25} 9"/>`) // prettier-ignore
  const lantern = (x, y) =>
    `<g transform="translate(${x} ${y})"><circle r="44" fill="#ffb45e" opacity=".25"/><rect x="-24" y="-28" width="48" height="56" rx="20" fill="#ff8066"/><path d="M-24-8H24M-24 8H24" stroke="#ffb49b" stroke-width="2.5"/><rect x="-13" y="-33" width="26" height="8" rx="3" fill="#5a3560"/><rect x="-13" y="25" width="26" height="8" rx="3" fill="#5a3560"/>${star(0, 0, 9, '#fff0bf')}</g>`
  return `${ground(w, h, ['#1b2058', '#3c3a8c', '#8a58a8', '#f39aa4'])}${burst(w * 0.25, h * 0.24, w * 0.17, '#ffd76a')}${burst(w * 0.74, h * 0.19, w * 0.2, '#ff9cc4')}${burst(w * 0.53, h * 0.4, w * 0.11, '#9fd8ff')}
    <path d="M0 ${h * 0.52}Q${w / 2} ${h * 0.6} ${w} ${h * 0.5}" fill="none" stroke="#3a2a5a" stroke-width="4"/>${times(6, (at) => lantern(w * (0.06 + at * 0.18), h * (0.55 + Math.sin((at / 5) * Math.PI) * 0.035)))}
    <path d="M0 ${h * 0.8}Q${w / 2} ${h * 0.74} ${w} ${h * 0.8}V${h}H0z" fill="#3a2f70"/>${lights(luck, w, h, 12, ['#ffd76a', '#ff9cc4'])}`
}

/** Falling snow between lit trees. */
export function winter(w, h, luck) {
  const tree = (x, size) =>
    place(x, h * 0.8, size, `<path d="M0-190L52-100H28L66-30H-66L-28-100H-52z" fill="#8fc7c9" stroke="#8fc7c9" stroke-width="14" stroke-linejoin="round"/><path d="M0-190L30-138Q0-124-30-138zM-28-100Q0-84 28-100L44-70Q0-54-44-70z" fill="#fff"/>${star(0, -196, 15)}${times(7, () => `<circle cx="${luck.between(-38, 38)}" cy="${luck.between(-90, -34)}" r="5" fill="${luck.pick(['#ffd76a', '#ff9cc4', '#fff'])}"/>`)}`) // prettier-ignore
  return `${ground(w, h, ['#9bb9f5', '#cfdcff', '#f6ecff'])}${tree(w * 0.14, w / 560)}${tree(w * 0.86, w / 480)}${tree(w * 0.62, w / 800)}
    <path d="M0 ${h * 0.8}Q${w * 0.4} ${h * 0.72} ${w} ${h * 0.8}V${h}H0z" fill="#fff"/>${times(60, () => `<circle cx="${luck.between(0, w)}" cy="${luck.between(0, h)}" r="${luck.between(2, 9)}" fill="#fff" opacity=".85"/>`)}`
}

/** A printed ground: one colour, dots and one large shape. */
export function print(w, h, luck) {
  const hue = luck.pick([214, 336, 262, 166, 40, 190])
  const [pale, mid, deep] = [[hue, 90, 92], [hue + 10, 84, 84], [hue, 76, 76]] // prettier-ignore
  const dots = times(11, (row) => times(11, (column) => `<circle cx="${(w / 10) * column + (row % 2 ? w / 20 : 0)}" cy="${(h / 10) * row}" r="${(w / 110) * (0.5 + row * 0.14)}" fill="#fff" opacity=".55"/>`)) // prettier-ignore
  const shape = luck.pick([
    `<circle cx="${w / 2}" cy="${h * 0.44}" r="${w * 0.37}" fill="#fff" opacity=".6"/><circle cx="${w / 2}" cy="${h * 0.44}" r="${w * 0.32}" fill="${paint(deep)}" opacity=".5"/>`,
    star(w / 2, h * 0.46, w * 0.5, '#ffffffaa'),
    heart(w / 2, h * 0.47, w * 0.86, '#ffffffa0'),
    `<path d="M0 ${h * 0.7}L${w} ${h * 0.2}V${h * 0.55}L0 ${h}z" fill="#fff" opacity=".5"/>`,
  ])
  return `${ground(w, h, [paint(pale), paint(mid), paint(tone(mid, -2))], 'x2=".5" y2="1"')}${dots}${shape}
    ${times(7, () => sparkle(luck.between(w * 0.05, w * 0.95), luck.between(h * 0.04, h * 0.6), luck.between(8, 26)))}`
}

/** A café table by a window. */
export function cafe(w, h, luck) {
  const wall = luck.pick([['#fdeee2', '#f9dccb'], ['#e6f3ee', '#cfe7de'], ['#fde8f0', '#f9d3e2']]) // prettier-ignore
  const lamp = (x) => `<path d="M${x} 0V${h * 0.1}" stroke="#9b7c6c" stroke-width="4"/><path d="M${x - 40} ${h * 0.1 + 34}Q${x} ${h * 0.1 - 38} ${x + 40} ${h * 0.1 + 34}z" fill="#ffcf8a"/><circle cx="${x}" cy="${h * 0.1 + 36}" r="30" fill="#fff3c9" opacity=".7"/>` // prettier-ignore
  return `${ground(w, h, wall)}<rect x="${w * 0.12}" y="${h * 0.17}" width="${w * 0.76}" height="${h * 0.44}" rx="${w * 0.05}" fill="#fff"/><rect x="${w * 0.15}" y="${h * 0.17 + w * 0.03}" width="${w * 0.7}" height="${h * 0.44 - w * 0.06}" rx="${w * 0.035}" fill="#c9e6ff"/>
    ${cloud(w * 0.35, h * 0.35, w * 0.24)}${cloud(w * 0.66, h * 0.28, w * 0.18)}<rect x="${w * 0.49}" y="${h * 0.17}" width="${w * 0.02}" height="${h * 0.44}" fill="#fff"/>${lamp(w * 0.24)}${lamp(w * 0.76)}`
}
