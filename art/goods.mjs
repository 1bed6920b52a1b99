/** What fans collect and carry. Everything is drawn around 0 0. */
import { pellu } from './mascot.mjs'
import { chibi, halfFigure } from './people.mjs'
import { print } from './places.mjs'
import { dice, heart, paint, place, sparkle, star, times, unique } from './paint.mjs'

/** A white rim around any shape, as on stickers and acrylic figures. */
export function cutOut(inner, width = 7, colour = '#fff') {
  // References by id hold for the whole SVG document, so two figures in one picture need filters
  // of different names.
  const id = unique('cut')
  // The blurred outline is multiplied by 22 and lowered by 1.2: alpha below about 0.055 becomes
  // nothing and from 0.1 on it is solid, which turns a soft blur into a firm rim. The flood
  // colours that rim and the drawing is merged on top. A larger width blurs further out, but the
  // filter ends 20% beyond the drawing's box and cuts off what lies outside.
  return `<filter id="${id}" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur in="SourceAlpha" stdDeviation="${width / 1.6}"/><feComponentTransfer><feFuncA type="linear" slope="22" intercept="-1.2"/></feComponentTransfer><feComposite result="rim" in2="SourceAlpha" operator="over"/><feFlood flood-color="${colour}"/><feComposite in2="rim" operator="in"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter><g filter="url(#${id})">${inner}</g>`
}

/**
 * Width and height are radii, so the ellipse is twice as wide as the number given. Left out, the
 * height follows the width: 100 gives 16.
 */
export const shadow = (x, y, width, height = width * 0.16, strength = 0.16) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="#3b3470" opacity="${strength}"/>`

/**
 * The shape has to be given in the same coordinates as the inner drawing, because both stand side
 * by side under one parent. The clip uses its outline and ignores its fill.
 */
const clipped = (shape, inner) => {
  const id = unique('clip')
  return `<clipPath id="${id}">${shape}</clipPath><g clip-path="url(#${id})">${inner}</g>`
}

/** A printed picture of somebody in a box of `w` by `h`. */
export function portraitPrint(look, w, h, seed, size = 1) {
  // A width of 190 gives a scale of 1 before size is applied. The origin is the top left corner
  // here, not the middle, and nothing is clipped: colourPaper, photoCard and book move the print
  // and clip it themselves. The remainder of the seed picks one pose for either arm, so seed 4
  // gives hip and peace; it has to be a whole number from 0 up.
  const scale = (w / 190) * size
  return `<g>${print(w, h, dice(seed))}${place(w / 2, h * 0.46, scale, halfFigure(look, { poses: [['down', 'hip', 'peace'][seed % 3], ['wave', 'peace', 'cheek'][seed % 3]] }))}</g>`
}

export function badge(look, radius, seed) {
  // The print starts at its corner and is moved back by one radius to lie around 0 0. The figure
  // grows with the badge: a radius of 45 gives a scale of about 0.48.
  const scene = `<g transform="translate(${-radius} ${-radius})">${print(radius * 2, radius * 2, dice(seed))}</g>${place(0, radius * 0.16, radius / 94, halfFigure(look))}`
  // The picture stops at 95% of the radius and leaves the white disc as a rim. In the gloss path
  // the minus signs also separate the numbers, as in M-33.3-13.5 for a radius of 45, so the radius
  // must be positive.
  return `<circle cy="${radius * 0.09}" r="${radius}" fill="#3b3470" opacity=".2"/><circle r="${radius}" fill="#fff"/>${clipped(`<circle r="${radius * 0.95}"/>`, scene)}
    <path d="M${-radius * 0.74}-${radius * 0.3}A${radius * 0.8} ${radius * 0.8} 0 0 1-${radius * 0.2}-${radius * 0.77}" fill="none" stroke="#fff" stroke-width="${radius * 0.09}" stroke-linecap="round" opacity=".75"/>`
}

/** An acrylic figure on its foot; the foot is at 0 168. */
export function stand(look, raise = false) {
  // The foot comes before the figure, which therefore covers its middle and seems to stand in it.
  // The accent colour of the look tints the foot.
  return `${shadow(6, 172, 62, 11)}<ellipse cy="166" rx="56" ry="11" fill="#fff" opacity=".85"/><ellipse cy="163" rx="56" ry="11" fill="#e4ecff"/><ellipse cy="163" rx="46" ry="8" fill="${paint(look.accent)}" opacity=".55"/>${cutOut(chibi(look, { raise }), 8)}`
}

/**
 * Ring and chain come first so that the white rim of the figure covers the chain's lower end; the
 * small eyelet is drawn last to stay visible on that rim.
 */
export const keyring = (look) =>
  `<circle cy="-128" r="15" fill="none" stroke="#e8b64c" stroke-width="5"/><path d="M0-112V-92" stroke="#e8b64c" stroke-width="6" stroke-dasharray="6 4"/>${cutOut(chibi(look, { raise: true }), 8)}<circle cy="-88" r="5" fill="#b9c6e6"/>`

/** A picture card with a gold rim and the painter's name. */
export function colourPaper(look, w, h, seed) {
  // Frames lie inside one another: 5 of gold, then 9 of white, then the picture, 14 in from the
  // edge on all sides. Width and height must therefore be above 28. The signature is scaled by the
  // width, with 300 as its natural size.
  return `<rect x="${-w / 2 + 6}" y="${-h / 2 + 10}" width="${w}" height="${h}" rx="6" fill="#3b3470" opacity=".17"/><rect x="${-w / 2}" y="${-h / 2}" width="${w}" height="${h}" rx="6" fill="#f1cf7d"/><rect x="${-w / 2 + 5}" y="${-h / 2 + 5}" width="${w - 10}" height="${h - 10}" rx="3" fill="#fff"/>
    <g transform="translate(${-w / 2 + 14} ${-h / 2 + 14})">${clipped(`<rect width="${w - 28}" height="${h - 28}"/>`, portraitPrint(look, w - 28, h - 28, seed, 0.92))}</g>
    <path transform="translate(${w * 0.14} ${h * 0.38}) scale(${w / 300})" d="M0 0C10-30 24-26 16-4 30-24 40-18 34 0 50-16 58-6 74-10M6 14Q40 4 80 6" fill="none" stroke="#2c3350" stroke-width="4" stroke-linecap="round"/>`
}

export function photoCard(look, w, seed) {
  // The card is always two wide to three high, so a width of 200 gives 300.
  const h = w * 1.5
  // The portrait is made for the full card and then clipped 5 in from the edge, so its background
  // reaches the window's border everywhere. The slanted gleam is inside the same clip, while the
  // star comes after it and is not cut.
  return `<rect x="${-w / 2 + 4}" y="${-h / 2 + 7}" width="${w}" height="${h}" rx="${w * 0.08}" fill="#3b3470" opacity=".18"/><g transform="translate(${-w / 2} ${-h / 2})"><rect width="${w}" height="${h}" rx="${w * 0.08}" fill="#fff"/>${clipped(`<rect x="5" y="5" width="${w - 10}" height="${h - 10}" rx="${w * 0.06}"/>`, portraitPrint(look, w, h, seed, 0.98) + `<path d="M${w * 0.1} ${h}L${w * 0.7} 0H${w * 0.9}L${w * 0.3} ${h}z" fill="#fff" opacity=".2"/>`)}${star(w * 0.83, h * 0.9, w * 0.06)}</g>`
}

/** The mascot as a soft toy, about 128 wide; `turn` changes the colour of its fur. */
export function toy(turn = 0, mood = ['open', 'smile']) {
  // Toys of different hues can share a picture, as the two bears in the film do, so the dye filter
  // needs a name of its own for each.
  const id = unique('dye')
  // Drawn over the dyed body and head, outside the filter, so these spots stay pink at any turn.
  // After them comes the face from pellu with its head taken out; that undyed head would otherwise
  // cover the dyed one. The replacement matches pellu's markup letter by letter, so both must
  // change together. The parts are mere references, which withMascot has to fill in for the
  // finished picture.
  const pink = '<g fill="#ffc6d9"><circle cx="29" cy="37" r="8"/><circle cx="99" cy="37" r="8"/><ellipse cx="40" cy="83" rx="7" ry="5"/><ellipse cx="88" cy="83" rx="7" ry="5"/></g>' // prettier-ignore
  return `<filter id="${id}" color-interpolation-filters="sRGB"><feColorMatrix type="hueRotate" values="${turn}"/></filter>
    <g transform="translate(-64 -80)">${shadow(64, 152, 44, 8)}<g filter="url(#${id})"><use href="#body"/><use href="#head"/></g>${pink}${pellu(...mood).replace('<use href="#head"/>', '')}</g>`
}

/**
 * The stick turns around 0 0, which lies within the grip (from -20 to 50), so it swings as if held
 * there. The wide, faint pill behind the tube makes the glow.
 */
export const lightStick = (colour, turn = 0) =>
  `<g transform="rotate(${turn})"><rect x="-17" y="-150" width="34" height="140" rx="17" fill="${colour}" opacity=".3"/><rect x="-10" y="-144" width="20" height="128" rx="10" fill="${colour}"/><rect x="-4" y="-138" width="6" height="110" rx="3" fill="#fff" opacity=".75"/><rect x="-12" y="-20" width="24" height="70" rx="8" fill="#3a3f6b"/><rect x="-12" y="-4" width="24" height="8" fill="#fff" opacity=".5"/></g>`

/**
 * The notches at the top and bottom edges are centred on x 70, where the dashed tear line runs and
 * the coloured part ends; the three have to move together. The words start at -132 and neither
 * wrap nor shrink, so they must be short enough to end before that line.
 */
export const ticket = (colour, words) =>
  `<g><rect x="-146" y="-60" width="300" height="130" rx="14" fill="#3b3470" opacity=".15"/><path d="M-150-66H60a10 10 0 0 0 20 0H150V64H80a10 10 0 0 0-20 0H-150z" fill="#fff"/><path d="M-150-66H60a10 10 0 0 0 10 10V54A10 10 0 0 0 60 64H-150z" fill="${colour}"/><path d="M70-48V48" stroke="#c9d2ea" stroke-width="3" stroke-dasharray="7 7"/>
  <text x="-132" y="-12" font-family="Noto Sans CJK SC" font-weight="900" font-size="38" fill="#fff">${words}</text><path d="M-130 14H20M-130 34H-30" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".6"/>${star(-4, 32, 14, '#fff')}${times(9, (at) => `<path d="M90-${42 - at * 10}H136" stroke="#39405c" stroke-width="${3 + ((at * 7) % 5)}"/>`)}</g>`

/**
 * The origin is the centre of the lens. The hump reaches down to -58 and the body starts at -60,
 * so this overlap leaves no seam between them.
 */
export const camera = (colour = '#5f6bb0') =>
  `<g>${shadow(0, 62, 96, 12)}<path d="M-38-58L-28-76H28L38-58z" fill="${colour}"/><rect x="-92" y="-60" width="184" height="120" rx="22" fill="${colour}"/><path d="M-92-16H92V34H-92z" fill="#fff" opacity=".18"/><circle r="46" fill="#fff"/><circle r="38" fill="#2d3358"/><circle r="24" fill="#6f9df2"/><circle cx="-10" cy="-11" r="8" fill="#fff" opacity=".9"/><circle cx="68" cy="-38" r="8" fill="#ffd76a"/></g>`

/** A see-through bag whose window is full of badges. `looks` are the people on them. */
export function badgeBag(looks, colour, seed) {
  // Four to a row at steps of 96; badges of radius 45 leave gaps of 6. The sixth (at is 5) lands
  // in column 1, row 1, at -48 0. Twelve fill three rows from -141 to 141, within the window.
  const rows = times(looks.length, (at) =>
    place((at % 4) * 96 - 144, Math.floor(at / 4) * 96 - 96, 1, badge(looks[at], 45, seed + (at % 3))),
  )
  // The handle is drawn first so that the bag hides its ends. The stitching is the bag's own
  // outline shrunk towards 0 0, which brings its sides from 236 to about 225. The slanted gleam
  // follows the badges, so they seem to lie behind the window.
  return `${shadow(0, 246, 240, 26)}<path d="M-130-180C-130-330 130-330 130-180" fill="none" stroke="${colour}" stroke-width="22"/><rect x="-236" y="-190" width="472" height="436" rx="60" fill="${colour}"/><rect x="-236" y="-190" width="472" height="436" rx="60" fill="none" stroke="#fff" stroke-width="5" stroke-dasharray="14 10" opacity=".6" transform="scale(.955)"/>
    <rect x="-200" y="-152" width="400" height="${looks.length > 12 ? 404 : 312}" rx="36" fill="#fff"/><rect x="-200" y="-152" width="400" height="312" rx="36" fill="#fff6fa"/>${rows}<path d="M-170 150L60-150H120L-110 150z" fill="#fff" opacity=".16"/>${heart(0, 204, 54, '#fff')}`
}

/**
 * The fillings follow the slant of the glass: one ends at the half width where the next begins, 50
 * at y 10 and 45 at y 50. Moving such a border means changing both paths. The scoops come later
 * and hide the rim; the long gleam comes last.
 */
export const parfait = () =>
  `${shadow(0, 176, 70, 12)}<path d="M-62-60H62L38 110H-38z" fill="#fff" opacity=".75"/><path d="M-55-30H55L50 10H-50z" fill="#ffb3c9"/><path d="M-50 10H50L45 50H-45z" fill="#fff4df"/><path d="M-45 50H45L38 104H-38z" fill="#ff8fae"/><path d="M-8 108H8V156H-8z" fill="#e6efff"/><ellipse cy="164" rx="50" ry="11" fill="#e6efff"/>
  <circle cx="-28" cy="-70" r="36" fill="#fff6ea"/><circle cx="30" cy="-72" r="36" fill="#ffc4d6"/><circle cy="-102" r="34" fill="#fffaf2"/><circle cx="6" cy="-142" r="15" fill="#f2556f"/><path d="M8-156Q14-176 30-178" fill="none" stroke="#6fae7c" stroke-width="5" stroke-linecap="round"/><rect x="42" y="-170" width="16" height="110" rx="7" fill="#e7b06c" transform="rotate(16 50-110)"/>${star(-38, -64, 12)}${heart(36, -66, 26)}<path d="M-48-40L-34 90" stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".8"/>`

/** A cup from above with the mascot in the foam. */
export const latte = () =>
  `${shadow(8, 14, 150, 146)}<circle r="146" fill="#fff"/><circle r="132" fill="#f1f4ff"/><rect x="92" y="-18" width="62" height="36" rx="18" fill="#fff" transform="rotate(-34)"/><circle r="104" fill="#fff"/><circle r="92" fill="#c98f5f"/><circle r="80" fill="#d9a777"/><g fill="#fff4e2"><circle cx="-34" cy="-36" r="17"/><circle cx="34" cy="-36" r="17"/><ellipse cy="6" rx="56" ry="50"/></g><circle cx="-18" cy="2" r="6" fill="#8a5a3c"/><circle cx="18" cy="2" r="6" fill="#8a5a3c"/><path d="M-7 15Q0 23 7 15" fill="none" stroke="#8a5a3c" stroke-width="4" stroke-linecap="round"/>${star(0, -50, 13, '#8a5a3c')}`

/**
 * The egg is two curves that stay well inside their control points: with -92 and 78 given, it
 * reaches from about -67 to 60. Eyes and mouth are one path because they share a stroke.
 */
export const omelette = () =>
  `${shadow(6, 16, 190, 120)}<ellipse rx="190" ry="122" fill="#fff"/><ellipse rx="160" ry="98" fill="#edf2ff"/><path d="M-126 6C-126-92 126-92 126 6 126 78-126 78-126 6z" fill="#ffd163"/><path d="M-92-26C-60-62 50-62 88-32" fill="none" stroke="#ffe9a6" stroke-width="13" stroke-linecap="round"/><path d="M-34 6q8-12 16 0M18 6q8-12 16 0M-12 20q6 10 12 0 6 10 12 0" fill="none" stroke="#e2544a" stroke-width="7" stroke-linecap="round"/>${heart(-76, 12, 34, '#e2544a')}${heart(76, 12, 34, '#e2544a')}<circle cx="132" cy="48" r="17" fill="#ef5a5a"/><circle cx="-134" cy="44" r="19" fill="#7cc98d"/><circle cx="-116" cy="62" r="15" fill="#98d8a2"/>`

/** A box as figures come in, with a window. */
export const figureBox = (look, colour) =>
  `${shadow(4, 172, 92, 12)}<path d="M-84-140H84V168H-84z" fill="${colour}"/><path d="M84-140L104-126V158L84 168z" fill="#2b2a55" opacity=".35"/><path d="M84-140L104-126V158L84 168z" fill="${colour}" opacity=".6"/><rect x="-66" y="-120" width="132" height="222" rx="26" fill="#fff" opacity=".9"/>${place(0, -24, 0.74, chibi(look))}<path d="M-50-96L20-96-40 60z" fill="#fff" opacity=".25"/><rect x="-56" y="118" width="112" height="14" rx="7" fill="#fff"/>${sparkle(0, 148, 10)}`

/**
 * The deep shape behind the ring shows as a thin edge at the lower left and right: at y 40 it
 * reaches about 60 from the middle and the ring 54. That gives the roll its thickness. The centre
 * is painted white, so no ground shows through it.
 */
export const tape = (colour, deep) =>
  `<g>${shadow(0, 74, 66, 10)}<rect x="-70" y="-52" width="140" height="118" rx="59" fill="${deep}"/><circle cy="-4" r="70" fill="${colour}"/><circle cy="-4" r="52" fill="none" stroke="#fff" stroke-width="5" stroke-dasharray="10 9" opacity=".7"/><circle cy="-4" r="34" fill="#fff"/><circle cy="-4" r="26" fill="${deep}" opacity=".35"/></g>`

/** A book, seen a little from the side of its pages. */
export const book = (look, w, h, seed, colour) =>
  `${shadow(6, h / 2 + 14, w * 0.52, 12)}<path d="M${w / 2}-${h / 2 - 6}l22 12V${h / 2 + 4}l-22 8z" fill="#fff"/><path d="M${w / 2 + 8}-${h / 2 - 14}V${h / 2}M${w / 2 + 15}-${h / 2 - 18}V${h / 2}" stroke="#d5dcee" stroke-width="2"/><rect x="${-w / 2}" y="${-h / 2}" width="${w}" height="${h}" rx="10" fill="${colour}"/>
    <g transform="translate(${-w / 2 + 34} ${-h / 2 + 20})">${clipped(`<rect width="${w - 52}" height="${h - 88}" rx="8"/>`, portraitPrint(look, w - 52, h - 88, seed, 0.95))}</g><path d="M${-w / 2 + 18}-${h / 2}V${h / 2}" stroke="#fff" stroke-width="4" opacity=".5"/>
    <rect x="${-w / 2 + 34}" y="${h / 2 - 52}" width="${w * 0.5}" height="12" rx="6" fill="#fff"/><rect x="${-w / 2 + 34}" y="${h / 2 - 30}" width="${w * 0.3}" height="8" rx="4" fill="#fff" opacity=".7"/>${star(w / 2 - 36, h / 2 - 38, 15, '#fff')}`

/** A sheet of nine stickers of one person. */
export const stickerSheet = (look, wears) =>
  `<rect x="-162" y="-184" width="336" height="388" rx="22" fill="#3b3470" opacity=".15"/><rect x="-168" y="-196" width="336" height="388" rx="22" fill="#fff"/><rect x="-156" y="-184" width="312" height="364" rx="16" fill="#f4f0ff"/>${times(9, (at) => place((at % 3) * 102 - 102, Math.floor(at / 3) * 116 - 134, 0.46, cutOut(chibi({ ...look, wears: wears[at % wears.length], eyes: ['open', 'happy', 'wink'][(at + Math.floor(at / 3)) % 3] }, { raise: at % 2 > 0 }), 10)))}`
