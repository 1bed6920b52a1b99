/** Anime-like people from a few choices. The middle of the head is at 0 0, the chin at 0 55, a half figure ends at 300. */
import { blend, dice, heart, mirror, paint, place, star, times, tone, unique } from './paint.mjs'

const hairColours = [[222, 48, 46], [262, 46, 52], [190, 48, 44], [346, 62, 62], [160, 38, 46], [26, 48, 42], [18, 40, 27], [230, 26, 24], [44, 72, 68], [212, 30, 82], [330, 58, 76], [8, 62, 48], [282, 42, 72], [200, 62, 68]] // prettier-ignore
const eyeColours = [[212, 78, 54], [265, 64, 58], [160, 58, 42], [338, 68, 56], [32, 76, 46], [190, 70, 44], [12, 62, 48]] // prettier-ignore
const clothColours = [[214, 74, 70], [336, 74, 74], [262, 58, 72], [164, 44, 62], [44, 82, 77], [226, 36, 36], [12, 74, 70], [0, 0, 97], [250, 20, 26]] // prettier-ignore
const skins = [['#ffece2', '#f7cdbd'], ['#ffe5d6', '#f0bfa8'], ['#f6d3b8', '#dfa98a']] // prettier-ignore

const hairBacks = {
  short: 'M-54-8C-61-80 61-80 54-8 59 22 52 44 41 58 36 52 30 50 22 52H-22C-30 50-36 52-41 58-52 44-59 22-54-8z',
  bob: 'M-56-10C-65-84 65-84 56-10 68 26 68 58 50 80 44 80 40 76 37 70 32 82 24 82 18 78H-18C-24 82-32 82-37 70-40 76-44 80-50 80-68 58-68 26-56-10z',
  long: 'M-56-10C-65-86 65-86 56-10 74 50 62 116 78 186 66 190 56 184 50 172 46 192 30 200 16 190H-16C-30 200-46 192-50 172-56 184-66 190-78 186-62 116-74 50-56-10z',
  wavy: 'M-56-10C-65-86 65-86 56-10 86 14 64 44 82 70 98 96 72 118 84 148 66 160 52 152 46 142 40 158 22 164 10 156H-10C-22 164-40 158-46 142-52 152-66 160-84 148-72 118-98 96-82 70-64 44-86 14-56-10z',
}
const tail =
  'M46-36C84-62 116-24 110 28 106 68 122 100 106 146 102 126 92 120 86 108 84 124 76 132 68 136 76 98 56 70 62 28 64 2 56-16 46-36z'
const highTail =
  'M8-60C52-112 116-70 108 0 104 42 118 74 100 120 96 98 86 92 82 80 78 98 70 104 62 108 72 62 62 20 56-14 54-38 34-52 8-60z'

/** Where the tips of the fringe hang, from right to left; the hair rises between them. */
const fringes = {
  blunt: { tips: [[40, 6], [25, 1], [9, 3], [-8, 1], [-24, 3], [-40, 6]], rise: 15 },
  swept: { tips: [[45, 20], [36, 2], [-2, 2], [-20, 7], [-38, 14]], rise: 26, part: [20, -40] },
  parted: { tips: [[45, 24], [32, 4], [-32, 4], [-45, 24]], rise: 16, part: [0, -40] },
  messy: { tips: [[42, 12], [27, -2], [10, 9], [-6, -4], [-20, 8], [-40, 10]], rise: 22 },
  tuft: { tips: [[44, 16], [30, -4], [3, 15], [-28, -4], [-44, 16]], rise: 22 },
} // prettier-ignore

function fringePath({ tips, rise, part }) {
  let path = 'M-54 12C-63-82 63-82 54 12L47 14'
  let [x, y] = [47, 14]
  for (const [index, [tipX, tipY]] of tips.entries()) {
    const crossesPart = part && index && tips[index - 1][0] > part[0] && tipX < part[0]
    const [topX, topY] = crossesPart ? part : [(x + tipX) / 2 + 2, Math.min(y, tipY) - rise]
    path += `Q${topX + (x - topX) * 0.8} ${topY + (y - topY) * 0.35} ${topX} ${topY}`
    path += `Q${topX + (tipX - topX) * 0.25} ${topY + (tipY - topY) * 0.7} ${tipX} ${tipY}`
    ;[x, y] = [tipX, tipY]
  }
  return `${path}L-47 14z`
}

const line = (path, colour, width) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

function openEye(iris, lash, boy) {
  const flick = boy ? 'L12.5-5' : 'L16.5-9C15.5-5 14-3 12.5-2'
  return `<ellipse cy="1" rx="11.5" ry="13" fill="#fff"/><ellipse cx=".6" cy="1.5" rx="9.4" ry="12.4" fill="${iris}"/>
    <ellipse cx=".6" cy="0" rx="4.4" ry="6" fill="#20233c" opacity=".8"/><ellipse cx=".6" cy="9" rx="5.6" ry="3.2" fill="#fff" opacity=".34"/>
    <circle cx="-3" cy="-4.6" r="3.7" fill="#fff"/><circle cx="4.4" cy="5.4" r="1.9" fill="#fff" opacity=".9"/>
    <path d="M-13-1C-11-15 7-18 12.5-6.5${flick} 7-12.5-6-13-13-1z" fill="${lash}" stroke="${lash}" stroke-width="1.4" stroke-linejoin="round"/>`
}
const closedEye = (lash) => line('M-11.5 5C-7-5 7-5 11.5 5', lash, 3.4) + line('M11.5 5l4-1', lash, 2.4)
const restingEye = (lash) => line('M-11.5 1C-7 9 7 9 11.5 1', lash, 3.4) + line('M11.5 1l4 2', lash, 2.4)

const mouths = {
  smile: line('M-7 34Q0 41 7 34', '#b4525c', 2.6),
  grin: '<path d="M-9.5 32.5Q0 35 9.5 32.5C9 42 5 45.5 0 45.5S-9 42-9.5 32.5z" fill="#c9505f"/><path d="M-5 43C-3 39.5 3 39.5 5 43 2 46-2 46-5 43z" fill="#ff9fae"/><path d="M-8 33Q0 35 8 33L7 36Q0 37.5-7 36z" fill="#fff"/>',
  cat: line('M-8 34Q-4 40 0 35 4 40 8 34', '#b4525c', 2.4),
  oh: '<ellipse cy="37" rx="3.8" ry="4.6" fill="#c9505f"/>',
  calm: line('M-5 36.5Q1 38.5 6 35.5', '#b4525c', 2.4),
}

function faceOf(look, iris) {
  const lash = paint(tone(look.hair, -28).with(2, Math.min(24, look.hair[2] - 16)))
  const eye = { open: openEye(iris, lash, look.boy), closed: closedEye(lash), resting: restingEye(lash) }
  const [left, right] = { open: ['open', 'open'], happy: ['closed', 'closed'], wink: ['open', 'closed'], asleep: ['resting', 'resting'] }[look.eyes] // prettier-ignore
  const brow = line('M-9-20Q1-25 10-20', paint(tone(look.hair, -14)), look.boy ? 3.4 : 2.4)
  const side = (kind) =>
    `<g transform="translate(21 13) rotate(${look.slant}) scale(1 ${look.boy ? 0.86 : 1})">${kind}${brow}</g>`
  return `<ellipse cx="-29" cy="28" rx="8.5" ry="5" fill="#ff9db0" opacity=".5"/><ellipse cx="29" cy="28" rx="8.5" ry="5" fill="#ff9db0" opacity=".5"/>
    ${mirror(side(eye[left]))}${side(eye[right])}<circle cy="25.5" r="1.3" fill="${look.skin[1]}"/>${mouths[look.mouth]}`
}

const bow = (colour, size = 1) =>
  `<g transform="scale(${size})" fill="${paint(colour)}" stroke="${paint(tone(colour, -14))}" stroke-width="1.6" stroke-linejoin="round"><path d="M0 0C-8-14-24-16-26-8S-24 12-22 12-6 8 0 0zM0 0C8-14 24-16 26-8S24 12 22 12 6 8 0 0z"/><circle r="5.5"/></g>`
const flower = (colour) =>
  times(5, (at) => `<ellipse cy="-7" rx="5" ry="7" transform="rotate(${at * 72})" fill="${colour}"/>`) +
  '<circle r="3.6" fill="#ffd76a"/>'

/** What sits on the head. `b` is drawn behind the hair, `f` before it. */
const headwear = {
  none: () => '',
  catEars: ({ hair }) => {
    const ear = `<path d="M20-58C24-78 36-92 44-94 52-82 54-64 50-42z" fill="${paint(hair)}" stroke="${paint(tone(hair, -12))}" stroke-width="1.6" stroke-linejoin="round"/><path d="M30-62C33-74 38-80 42-82 46-74 47-64 45-53z" fill="#ffc2d4"/>`
    return ear + mirror(ear)
  },
  bow: ({ accent }) => place(34, -52, 1, bow(accent, 1), 24),
  star: () => star(34, -22, 8) + star(22, -31, 5, '#ff9cc0'),
  flower: () => place(38, -34, 1.25, flower('#fff')) + place(26, -47, 0.8, flower('#ffb3cb')),
  clip: ({ accent }) => line('M26-24l16 8M28-32l16 8', paint(tone(accent, -6)), 5),
  beret: ({ accent }) =>
    `<path d="M-50-34C-62-62-30-92 12-90 54-88 68-58 50-38 20-56-20-54-50-34z" fill="${paint(accent)}"/><path d="M-50-34C-20-54 20-56 50-38L48-31C20-48-20-46-48-27z" fill="${paint(tone(accent, -12))}"/><circle cx="8" cy="-91" r="5" fill="${paint(tone(accent, -12))}"/>`,
  witch: ({ accent }) =>
    `<path d="M-34-44C-24-80-14-116 22-136 16-118 34-84 38-44z" fill="${paint([258, 40, 40])}"/><path d="M-80-32C-40-66 40-66 80-32 40-46-40-46-80-32z" fill="${paint([258, 40, 34])}"/><path d="M-36-50C-12-60 16-60 39-50L38-40C14-50-12-50-35-40z" fill="${paint(accent)}"/>${star(2, -50, 7)}`,
  crown: () =>
    `<path d="M-22-60L-27-84-11-74 0-92 11-74 27-84 22-60Q0-68-22-60z" fill="#ffd166" stroke="#eda93a" stroke-width="1.8" stroke-linejoin="round"/><circle cy="-72" r="3.6" fill="#f17ba8"/>`,
  headphones: ({ accent }) =>
    line('M-56 4C-62-88 62-88 56 4', paint(tone(accent, -8)), 7) +
    `<rect x="48" y="-10" width="16" height="32" rx="8" fill="${paint(accent)}"/><rect x="-64" y="-10" width="16" height="32" rx="8" fill="${paint(accent)}"/>`,
  frill: () =>
    `${times(9, (at) => `<circle cx="${-42 + at * 10.5}" cy="${-48 - Math.sin((at / 8) * Math.PI) * 19}" r="8" fill="#fff" stroke="#dfe3f2"/>`)}${line('M-44-40Q0-78 44-40', '#3a3f5c', 5)}`,
  horns: () => {
    const horn = '<path d="M24-58C24-80 40-92 56-88 46-82 44-70 44-50z" fill="#8b6bd8"/>'
    return horn + mirror(horn)
  },
}

const glasses = `<g fill="#fff" fill-opacity=".16" stroke="#4b5070" stroke-width="2.6"><rect x="-37" y="-2" width="31" height="28" rx="12"/><rect x="6" y="-2" width="31" height="28" rx="12"/><path d="M-6 10Q0 7 6 10"/></g>`

/** Head and hair in layers: `behind` and `before` the body, and `rear`, the hair seen from the back. `length` shortens the hair of small figures. */
function headOf(look, length = 1) {
  const { hair, skin } = look
  const mane = blend([paint(tone(hair, 6)), paint(hair), paint(tone([hair[0] + 24, hair[1] + 8, hair[2]], 12))])
  const iris = blend([paint(tone(look.eye, -26)), paint(look.eye), paint(tone(look.eye, 26))])
  const edge = `stroke="${paint(tone(hair, -11))}" stroke-width="1.6" stroke-linejoin="round"`
  const strand = (path) => `<path d="${path}" fill="${mane.fill}" ${edge}/>`
  const tails = { twinTails: strand(tail) + mirror(strand(tail)), ponytail: strand(highTail) }[look.back] ?? ''
  const bun = `<circle cx="40" cy="-56" r="21" fill="${paint(hair)}" ${edge}/>${line('M30-60Q40-70 49-58 46-46 37-52', paint(tone(hair, -11)), 1.8)}`
  const shape = hairBacks[look.back] ?? hairBacks.short
  const back = `<path d="${shape}" fill="${paint(tone(hair, -9))}" ${edge}/>`
  const behind = `<defs>${mane.defs}${iris.defs}</defs>${look.back === 'buns' ? bun + mirror(bun) : ''}
    <g transform="translate(0 ${-30 * (1 - length)}) scale(1 ${length})">${tails}</g>${look.back === 'short' ? back : `<g transform="scale(1 ${length})">${back}</g>`}`

  const face = 'M-46-6C-47 20-37 38-17 51Q0 61 17 51C37 38 47 20 46-6 46-50-46-50-46-6z'
  const fringe = fringePath(fringes[look.fringe])
  const [faceClip, hairClip] = [unique('clip'), unique('clip')]
  const reach = look.boy ? 22 : look.back === 'short' ? 34 : 52 + (hair[0] % 5) * 8
  const lock = strand(
    `M54-12C61 ${reach * 0.35} 57 ${reach * 0.7} 45 ${reach + 8} 43 ${reach * 0.7} 39 ${reach * 0.5} 44 6z`,
  )
  const tie = { twinTails: place(54, -30, 0.62, bow(look.accent), 60) + place(-54, -30, 0.62, bow(look.accent), -60), ponytail: place(16, -66, 0.7, bow(look.accent), -20) }[look.back] ?? '' // prettier-ignore
  const plait = look.back === 'braids' && times(5, (at) => `<ellipse cx="${50 + at * 1.5}" cy="${58 + at * 19}" rx="${13 - at}" ry="13" fill="${mane.fill}" ${edge}/>`) + place(57, 150, 0.5, bow(look.accent)) // prettier-ignore
  const before = `<ellipse cx="-46" cy="12" rx="7" ry="10" fill="${skin[1]}"/><ellipse cx="46" cy="12" rx="7" ry="10" fill="${skin[1]}"/>
    <path d="${face}" fill="${skin[0]}"/><clipPath id="${faceClip}"><path d="${face}"/></clipPath>
    <g clip-path="url(#${faceClip})"><path d="${fringe}" transform="translate(0 6)" fill="${skin[1]}" opacity=".75"/></g>
    ${faceOf(look, iris.fill)}${look.glasses ? glasses : ''}
    ${plait ? plait + mirror(plait) : ''}${lock}${mirror(lock)}
    ${look.wears === 'catEars' || look.wears === 'horns' ? headwear[look.wears](look) : ''}
    <path d="${fringe}" fill="${mane.fill}" ${edge}/><clipPath id="${hairClip}"><path d="${fringe}"/></clipPath>
    <g clip-path="url(#${hairClip})"><path d="M-46-20Q0-56 46-20" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-dasharray="14 13 1 12 30 13 4 12" opacity=".3"/></g>
    ${line('M4-64Q0-52 4-40M-14-60Q-24-48-24-36M22-58Q32-46 32-36', paint(tone(hair, -10)), 1.5)}
    ${look.wisp ? strand('M2-62C-4-84 14-94 28-84 16-84 12-74 12-60z') : ''}${tie}
    ${look.wears === 'catEars' || look.wears === 'horns' ? '' : headwear[look.wears](look)}`
  const rearClip = unique('clip')
  const rear = `<defs>${mane.defs}</defs>${look.back === 'buns' ? bun + mirror(bun) : ''}${tails}${strand(shape)}<clipPath id="${rearClip}"><path d="${shape}"/></clipPath>
    <g clip-path="url(#${rearClip})">${line('M0-72C-6 0 4 90-4 200M-20-66C-48 0-28 90-38 200M20-66C48 0 30 90 40 200', paint(tone(hair, -5)), 2.4)}
    <path d="M-48-10Q0-56 48-10" fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" stroke-dasharray="14 13 1 12 34 13 4 12" opacity=".3"/></g>${tie}`
  return { behind, before, rear }
}

const torso = 'M-16 77C-36 80-47 88-49 108-46 140-37 160-35 188H35C37 160 46 140 49 108 47 88 36 80 16 77z'
const skirt = 'M-35 184H35C50 226 60 290 66 360H-66C-60 290-50 226-35 184z'
const coat = 'M-35 184H35C42 226 46 290 48 360H-48C-46 290-42 226-35 184z'

/** What each outfit adds to the torso. */
const outfits = {
  sailor: ({ cloth, accent }) =>
    `<path d="M-40 90L0 148 40 90 52 118C36 128 18 142 0 158-18 142-36 128-52 118z" fill="${paint(cloth)}"/>${line('M-46 112C-30 122-14 134 0 146 14 134 30 122 46 112', '#fff', 2.4)}${place(0, 154, 0.95, bow(accent))}`,
  hoodie: ({ cloth, accent }) =>
    `<path d="M-42 92C-30 120 30 120 42 92 58 104 40 136 0 136S-58 104-42 92z" fill="${paint(tone(cloth, -9))}"/>${line('M-13 132v30M13 132v26', '#fff', 3.2)}${star(0, 206, 22, paint(accent))}`,
  jacket: ({ cloth, accent }) =>
    `<path d="M-18 86L0 112 18 86 24 440H-24z" fill="#fff"/><path d="M-26 88L-20 430M26 88L20 430" stroke="${paint(tone(cloth, -12))}" stroke-width="3"/>${heart(0, 170, 26, paint(accent))}<path d="M-30 88L-44 108-24 134-14 108zM30 88L44 108 24 134 14 108z" fill="${paint(tone(cloth, -10))}"/>`,
  yukata: ({ cloth, accent }) =>
    `${times(9, (at) => place(-42 + ((at * 37) % 84), 118 + ((at * 53) % 130), 0.7, flower(at % 2 ? '#fff' : paint(tone(accent, 10)))))}${line('M24 90L-6 152M-24 90L22 190', '#fff', 15)}${line('M-31 94L14 190', paint(tone(cloth, -14)), 7)}<path d="M-44 196H44L43 250H-43z" fill="${paint(accent)}"/>${line('M-43 222H43', '#fff', 5)}`,
  idol: ({ cloth, accent }) =>
    `${times(7, (at) => `<circle cx="${-39 + at * 13}" cy="${112 + Math.sin((at / 6) * Math.PI) * 16}" r="9" fill="#fff" stroke="#dfe4f4"/>`)}<path d="M-40 88Q0 130 40 88L44 110Q0 146-44 110z" fill="${paint(tone(cloth, 14))}"/>${place(0, 138, 1.1, bow(accent))}<circle cy="138" r="6" fill="#ffd76a"/>${line('M-50 250Q0 266 50 250M-54 268Q0 284 54 268', '#fff', 4)}`,
  prince: ({ accent }) =>
    `<path d="M-12 84L0 106 12 84 16 440H-16z" fill="#fff"/>${line('M-30 140H30M-30 170H30M-30 200H30', '#ffd166', 4)}<path d="M-62 122C-54 96-38 90-26 94L-30 118z" fill="#ffd166"/><path d="M62 122C54 96 38 90 26 94L30 118z" fill="#ffd166"/><path d="M-14 96L0 116 14 96 10 140 0 150-10 140z" fill="${paint(accent)}"/><circle cy="112" r="7" fill="#8fd3ff" stroke="#ffd166" stroke-width="3"/>`,
  scarf: ({ cloth, accent }) =>
    `${line('M-42 186H42M-41 204H41', paint(tone(cloth, 12)), 5)}${line('M-26 84Q0 104 26 84', paint(accent), 26)}${line('M-30 88Q0 112 30 88', paint(tone(accent, -9)), 2.4)}<path d="M14 116L44 112 50 190 24 194z" fill="${paint(tone(accent, -6))}"/>${line('M28 194v10M38 193v10M47 191v10', paint(accent), 4)}`,
  maid: ({ accent }) =>
    `<path d="M-28 122H28L34 214 48 330H-48L-34 214z" fill="#fff"/>${times(7, (at) => `<circle cx="${-30 + at * 10}" cy="122" r="7" fill="#fff"/>`)}<path d="M-22 86L0 108 22 86 28 100 0 124-28 100z" fill="#fff"/>${place(0, 112, 0.85, bow(accent))}`,
  tee: ({ accent }) =>
    `<path d="M-22 86Q0 112 22 86L27 88Q0 122-27 88z" fill="#fff"/><circle cy="186" r="30" fill="#fff" opacity=".9"/>${heart(0, 188, 34, paint(accent))}`,
}
const longOutfits = new Set(['jacket', 'yukata', 'prince'])
const shortSleeves = new Set(['sailor', 'idol', 'maid', 'tee'])

/** The colours of an outfit's upper and lower half. */
function clothOf({ outfit, cloth, accent, boy }) {
  if (boy && !longOutfits.has(outfit)) return [cloth, [228, 24, 36]]
  if (outfit === 'maid') return [[236, 26, 30], [236, 26, 30]] // prettier-ignore
  if (outfit === 'sailor') return [[220, 40, 97], cloth] // prettier-ignore
  if (longOutfits.has(outfit)) return [cloth, cloth]
  return [cloth, outfit === 'idol' ? tone(cloth, 6) : tone(accent, -8)]
}

/** Where elbow and hand are for the right arm of the picture; the left one mirrors them. A pose may also be such a row. */
export const arms = {
  down: [58, 150, 53, 212],
  hip: [90, 142, 46, 186],
  hold: [64, 160, 17, 170],
  wave: [82, 142, 96, 66],
  peace: [82, 146, 70, 76],
  cheer: [86, 52, 84, -30],
  cheek: [76, 140, 44, 60],
}

const fingers = {
  peace: (skin) => line('M-3-6L-9-27M4-6L10-27', skin, 7),
  wave: (skin) => line('M-8-6L-13-18M-2-8L-4-22M4-8L6-21M9-5L14-15', skin, 6.4),
}

function armOf(pose, look, sleeve) {
  const [elbowX, elbowY, handX, handY] = arms[pose] ?? pose
  const near = (x, y, share) => `${elbowX + (x - elbowX) * share} ${elbowY + (y - elbowY) * share}`
  const upper = `M40 101L${near(40, 101, 0.35)}`
  const whole = `${upper}Q${elbowX} ${elbowY} ${near(handX, handY, 0.35)}L${near(handX, handY, 0.9)}`
  const bare = shortSleeves.has(look.outfit)
  const covered = bare ? upper : whole
  return `${bare ? line(whole, look.skin[1], 18) + line(whole, look.skin[0], 16) : ''}
    ${line(covered, paint(tone(sleeve, -12)), 25)}${line(covered, paint(sleeve), 22)}
    <g transform="translate(${handX} ${handY}) scale(.84)"><circle r="13" fill="${look.skin[1]}"/><circle r="12" fill="${look.skin[0]}"/>${fingers[pose]?.(look.skin[0]) ?? ''}</g>`
}

/** A person down to the hips. `poses` are the arms left and right; `holds` is drawn between chest and hands. */
export function halfFigure(look, { poses = ['down', 'down'], holds = '' } = {}) {
  const { behind, before } = headOf(look)
  const [upper, lower] = clothOf(look)
  const shade = blend([paint(tone(upper, 4)), paint(upper), paint(tone(upper, -6))])
  const long = longOutfits.has(look.outfit) || look.boy
  const folds = long
    ? line('M0 236V360', paint(tone(lower, -10)), look.outfit === 'yukata' ? 0 : 2.4)
    : line('M-22 200L-36 360M-7 200L-12 360M7 200L12 360M22 200L36 360', paint(tone(lower, -10)), 2.4)
  const [left, right] = poses.map((pose) => armOf(pose, look, upper))
  return `${behind}<defs>${shade.defs}</defs>
    <g transform="translate(0 -7)"><path d="M-11 42H11L14 84Q0 98-14 84z" fill="${look.skin[1]}"/>
    <path d="${long ? coat : skirt}" fill="${paint(lower)}" stroke="${paint(tone(lower, -12))}" stroke-width="1.6"/>${folds}
    <path d="${torso}" fill="${shade.fill}" stroke="${paint(tone(upper, -12))}" stroke-width="1.6"/>
    <path d="M-17 76Q0 100 17 76L11 70H-11z" fill="${look.skin[0]}"/>
    <g transform="translate(0 5) scale(.84)">${outfits[look.outfit]({ ...look, cloth: look.outfit === 'maid' ? upper : look.cloth })}</g></g>
    ${before}<g transform="translate(0 -7)">${holds}${mirror(left)}${right}</g>`
}

/** Somebody who looks away from us, into the picture. */
export function fromBehind(look, { poses = ['down', 'down'] } = {}) {
  const { rear } = headOf(look)
  const [upper, lower] = clothOf(look)
  const [left, right] = poses.map((pose) => armOf(pose, look, upper))
  return `${mirror(left)}${right}<path d="${longOutfits.has(look.outfit) || look.boy ? coat : skirt}" fill="${paint(lower)}"/><path d="${torso}" fill="${paint(upper)}" stroke="${paint(tone(upper, -12))}" stroke-width="1.6"/>
    ${look.outfit === 'yukata' ? `<path d="M-37 168H37V206H-37z" fill="${paint(look.accent)}"/>${place(0, 184, 1.5, bow(tone(look.accent, -6)))}` : ''}
    <path d="M-12 40H12V84H-12z" fill="${look.skin[1]}"/>${rear}${headwear[look.wears](look)}`
}

/** The same person small and whole, for figures, badges and crowds; feet at 0 150. */
export function chibi(look, { raise = false } = {}) {
  const { behind, before } = headOf(look, 0.7)
  const [body, skirt] = clothOf(look)
  const arm = (up) => line(up ? 'M24 68Q46 62 50 40' : 'M24 68Q42 78 42 98', paint(tone(body, -5)), 15) + `<circle cx="${up ? 51 : 42}" cy="${up ? 35 : 102}" r="8" fill="${look.skin[0]}"/>` // prettier-ignore
  const leg = `${line('M13 112V138', look.skin[0], 15)}${line('M13 130V138', '#fff', 15)}<path d="M3 140H24C28 150 24 152 14 152S2 150 3 140z" fill="${paint(tone(look.accent, -20))}"/>`
  return `${behind}${leg}${mirror(leg)}${arm(raise)}${mirror(arm(false))}
    <path d="M-22 54C-28 64-28 84-29 98H29C28 84 28 64 22 54z" fill="${paint(body)}"/><path d="${look.boy ? 'M-28 92H28L25 126H3L0 112-3 126H-25z' : 'M-28 92H28L39 121Q0 131-39 121z'}" fill="${paint(skirt)}"/>
    ${look.boy ? star(0, 76, 8, paint(look.accent)) : place(0, 72, 0.62, bow(look.accent))}${before}`
}

/** Somebody, always the same one for the same number. `wishes` fixes single choices. */
export function somebody(seed, wishes = {}) {
  const { pick, chance } = dice(seed + 11)
  const look = {
    hair: pick(hairColours),
    eye: pick(eyeColours),
    skin: pick([skins[0], skins[0], skins[1], skins[1], skins[2]]),
    back: pick(['short', 'bob', 'bob', 'long', 'long', 'wavy', 'twinTails', 'twinTails', 'ponytail', 'buns', 'braids']),
    fringe: pick(Object.keys(fringes)),
    eyes: pick(['open', 'open', 'open', 'happy', 'wink']),
    mouth: pick(['smile', 'smile', 'grin', 'cat', 'calm']),
    outfit: pick(Object.keys(outfits)),
    cloth: pick(clothColours),
    accent: pick(clothColours.slice(0, 5)),
    wears: pick(['none', 'none', 'catEars', 'bow', 'star', 'star', 'flower', 'clip', 'beret', 'headphones', 'crown']),
    glasses: chance(0.14),
    wisp: chance(0.4),
    slant: pick([-6, 0, 0, 5]),
  }
  const boy = chance(0.3) && !wishes.back && !wishes.wears
  if (!boy) return { ...look, ...wishes }
  const outfit = wishes.outfit ?? look.outfit
  return {
    ...look,
    wears: pick(['none', 'none', 'headphones', 'clip', 'beret']),
    ...wishes,
    boy,
    back: 'short',
    outfit: { sailor: 'jacket', idol: 'prince', maid: 'prince' }[outfit] ?? outfit,
  }
}
