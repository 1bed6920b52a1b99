/** The pictures that the people of the local backend post, wear and sell. */
import {
  badge,
  badgeBag,
  book,
  camera,
  colourPaper,
  cutOut,
  figureBox,
  keyring,
  latte,
  lightStick,
  omelette,
  parfait,
  photoCard,
  shadow,
  stand,
  stickerSheet,
  tape,
  ticket,
  toy,
} from './goods.mjs'
import { withMascot } from './mascot.mjs'
import { chibi, fromBehind, halfFigure, somebody } from './people.mjs'
import * as places from './places.mjs'
import { payeeCode } from './payeeCode.mjs'
import { dice, heart, place, sparkle, star, times, unique } from './paint.mjs'

/**
 * Kept as plain function values, because they serve two purposes: compositions call them as
 * `where(w, h, luck)`, and `dress` uses the same functions as its keys. A place wrapped in another
 * function would still draw, but would find no outfits there.
 */
const { cafe, city, festival, hall, print, room, sakura, sea, stage, sunset, winter } = places

/** What people wear where. */
const dress = new Map([
  [festival, ['yukata']],
  [stage, ['idol', 'prince']],
  [winter, ['scarf']],
  [sea, ['tee', 'sailor']],
  [sakura, ['sailor', 'yukata', 'jacket']],
  [hall, ['maid', 'prince', 'idol', 'sailor', 'hoodie']],
  [cafe, ['maid', 'scarf', 'tee']],
])
/**
 * Wishes are spread last, so an outfit asked for by the composition beats the one picked for the
 * place. The pick happens even then. Places without an entry, such as `city` or `print`, add
 * nothing, and `somebody` settles the outfit from the seed. Leaving `wishes` out is fine, as
 * spreading undefined adds no keys.
 */
const guest = (where, seed, luck, wishes) =>
  somebody(seed, { ...(dress.has(where) && { outfit: luck.pick(dress.get(where)) }), ...wishes })

// Every composition gets width, height, chance and the picture's number, and answers with the drawing.

const solo =
  (where, { x = 0.5, y = 0.43, size = 2.2, turn = 0, poses = ['down', 'wave'], holds, look } = {}) =>
  (w, h, luck, seed) =>
    where(w, h, luck) +
    place(w * x, h * y, (w / 720) * size, halfFigure(guest(where, seed, luck, look), { poses, holds }), turn)

/**
 * The outer call fixes the place and size, the inner one is the composition that gets drawn.
 * Figures scale with the width only, against a reference of 720, so a low picture needs a smaller
 * `size`: the landscape post passes 1.4 instead of 1.9. The offset of 400 gives the second friend
 * a seed far from the first.
 */
const friends =
  (where, size = 1.9) =>
  (w, h, luck, seed) =>
    where(w, h, luck) +
    place(w * 0.31, h * 0.46, (w / 720) * size, halfFigure(guest(where, seed, luck), { poses: ['peace', 'down'] }), 5) +
    place(w * 0.7, h * 0.5, (w / 720) * size, halfFigure(guest(where, seed + 400, luck, { eyes: 'happy' }), { poses: ['hip', 'peace'] }), -6) // prettier-ignore

const trio = (where) => (w, h, luck, seed) => {
  // `x` and `y` are shares of the picture, and `at` sets how far the seed moves, 300 per person.
  // Person 0 keeps the picture's own number and is placed last below, because the larger figure in
  // the middle has to cover the two at the sides.
  const one = (at, x, y, size, poses) => place(w * x, h * y, (w / 720) * size, halfFigure(guest(where, seed + at * 300, luck), { poses })) // prettier-ignore
  return (
    where(w, h, luck) +
    one(1, 0.2, 0.46, 1.5, ['cheer', 'hip']) +
    one(2, 0.8, 0.46, 1.5, ['hip', 'cheer']) +
    one(0, 0.5, 0.53, 1.85, ['peace', 'peace'])
  )
}

/** Two friends who look at the view. */
const gaze =
  (where, x = 0.5, size = 1.9) =>
  (w, h, luck, seed) => {
    // `left` is a position in pixels here, not a share of the width, because the caller has
    // already added or taken away `apart`. The hair in `back` comes from the caller so that the
    // two friends choose from different lists.
    const one = (at, left, back, poses, turn) =>
    place(left, h * 0.56, (w / 720) * size, fromBehind(guest(where, seed + at, luck, { wears: luck.pick(['bow', 'none', 'star']), back }), { poses }), turn) // prettier-ignore
    const apart = (w / 720) * size * 66
    // With the defaults and a width of 720, `apart` is 1.9 * 66 = 125.4, so the two stand at 234.6
    // and 485.4. Since it grows with `size`, the pair keeps the same closeness at other scales.
    return (
      where(w, h, luck) +
      one(0, w * x - apart, luck.pick(['twinTails', 'ponytail', 'bob']), ['cheer', 'down'], -2) +
      one(50, w * x + apart, luck.pick(['wavy', 'buns', 'long']), ['down', 'down'], 3)
    )
  }

/**
 * Five rows of visitors fill the lower half of the hall, from small and far to large and near.
 * Rows are put out in that order, so the people in front cover those behind them.
 */
const queue = (w, h, luck, seed) => {
  const rows = times(5, (row) => {
    // The smaller of the two ratios keeps people from growing too tall in a low picture. At 720 by
    // 960 the rows go from 0.56 to 1.64; at 720 by 540 the factor is 0.5625, and the first row
    // shrinks to 0.315.
    const size = Math.min(w / 720, h / 960) * (0.56 + row * 0.27)
    // Rounding up keeps the distance between neighbours at or below 148 scaled units, so a row has
    // no wide holes. At 720 by 960 the back row gets 720 / 82.88, rounded up to 9 people, and the
    // front row gets 3.
    const count = Math.ceil(w / (size * 148))
    return times(count, (at) => {
      const look = somebody(seed * 60 + row * 12 + at)
      // Odd rows start at 0.34 of a step and even ones at 0.62, which keeps heads from lining up
      // in columns. In the back row at 720 by 960 a step is 80, so the first person stands at
      // 49.6, give or take the 10 pixels of chance.
      const x = (w / count) * (at + (row % 2 ? 0.34 : 0.62)) + luck.between(-10, 10)
      // Feet move down by a tenth of the height per row, from 0.5 to 0.9. The shadow comes before
      // the figure so that it lies underneath, and sharing one `place` makes both scale together.
      return place(x, h * (0.5 + row * 0.1), size, shadow(0, 152, 40, 7) + chibi(look, { raise: luck.chance(0.3) }))
    })
  })
  // `rows` is already complete when `hall` runs, so the hall takes its turns from `luck` after the
  // people, although it lies beneath them.
  return hall(w, h, luck) + rows
}

/**
 * Also fits wherever a place is expected, as in the banners: called with three arguments, it keeps
 * its pattern. The checks are w / 8 apart both ways. Eighteen horizontal lines reach down to 17 *
 * w / 8, which is 1530 at a width of 720 and so beyond the tallest post of 1280.
 */
const cloth = (w, h, luck, pattern = true) => {
  // Colours are picked as a pair, so the checks match the ground they lie on.
  const [pale, deep] = luck.pick([['#ffe3ec', '#ffd0df'], ['#e3ecff', '#cfdefe'], ['#efe8ff', '#e0d5fd'], ['#fff0d8', '#ffe2b8'], ['#dff4ee', '#c8eadf']]) // prettier-ignore
  const checks = times(9, (at) => `<path d="M${(w / 8) * at} 0V${h}M0 ${(w / 8) * at}H${w}M0 ${(w / 8) * (at + 9)}H${w}" stroke="${deep}" stroke-width="${w / 17}" opacity=".55"/>`) // prettier-ignore
  return `<rect width="${w}" height="${h}" fill="${pale}"/>${pattern ? checks : ''}`
}

const badges = (w, h, luck, seed) => {
  const columns = 3
  // Cells are square and depend on the width alone; the height only decides how many rows are
  // needed.
  const cell = w / columns
  // Rows are rounded up so that the cloth is covered to its lower edge: at 720 wide a cell is 240,
  // which gives 9 badges for a height of 720 and 12 for 960. Each badge is moved by up to 9 pixels
  // and tilted by up to 14 degrees to look laid out by hand.
  return (
    cloth(w, h, luck) +
    times(
      columns * Math.ceil(h / cell),
      (at) =>
      place(cell * ((at % columns) + 0.5) + luck.between(-9, 9), cell * (Math.floor(at / columns) + 0.5) + luck.between(-9, 9), 1, badge(somebody(seed * 30 + at), cell * 0.42, seed + (at % 4)), luck.between(-14, 14)), // prettier-ignore
    )
  )
}

const bag = (where, colour) => (w, h, luck, seed) => {
  const hero = somebody(seed)
  // Copies 0, 3, 6 and 9 keep the hero's own look; the other eight get new eyes, outfit and
  // headwear. Spreading those after `hero` is what lets them win, while everything else about the
  // person stays the same, so the bag shows one character throughout.
  const looks = Array.from({ length: 12 }, (_, at) => ({ ...hero, ...(at % 3 ? { eyes: luck.pick(['open', 'wink', 'happy']), outfit: luck.pick(['sailor', 'idol', 'maid']), wears: luck.pick(['none', 'bow', 'catEars', 'star']) } : {}) })) // prettier-ignore
  return (
    where(w, h, luck) +
    place(w / 2, h * 0.56, w / 620, badgeBag(looks, colour, seed)) +
    place(w * 0.84, h * 0.84, w / 560, toy(luck.pick([0, 110, 50])), 10)
  )
}

/** A figure on a railing before the place it would love. */
const abroad = (where) => (w, h, luck, seed) => {
  // One unit of a picture 720 wide. Thicknesses and figures use it, while the rail's height on the
  // picture follows `h`.
  const u = w / 720
  const rail = h * 0.8
  // Seven posts at steps of w / 6 put the first and last exactly on the picture's edges, where
  // half of each is cut off. They are as long as the whole picture and simply run out at the
  // bottom. The rail is drawn over their tops afterwards.
  const posts = times(7, (at) => `<rect x="${(w / 6) * at - 13 * u}" y="${rail}" width="${26 * u}" height="${h}" fill="#e3b88c"/>`) // prettier-ignore
  return `${where(w, h, luck)}${posts}<rect y="${rail}" width="${w}" height="${50 * u}" fill="#f3d2ac"/><rect y="${rail + 50 * u}" width="${w}" height="${12 * u}" fill="#c99a6c"/>
    ${place(w * 0.42, rail - 300 * u, u * 1.9, stand(guest(where, seed, luck), true))}${place(w * 0.8, rail - 92 * u, u * 1.45, toy(luck.pick([0, 110, 50]), ['happy', 'open']))}`
}

const cards = (w, h, luck, seed) => {
  // Upper limit for a card, 190.8 at a width of 720. The height sets a second limit of 0.195 * h,
  // so cards measure 187.2 in a post 960 high and 140.4 in a square one, and the three rows still
  // fit.
  const width = w * 0.265
  // The column chooses the person and the row the outfit, so three people appear in three costumes
  // each. Card 5, for example, is in column 2 and row 1: seed + 100, dressed as a prince. The
  // cloth is asked for without its checks because a pale sheet covers nearly all of it.
  return (
    cloth(w, h, luck, false) +
    `<rect x="${w * 0.03}" y="${w * 0.03}" width="${w * 0.94}" height="${h - w * 0.06}" rx="22" fill="#fff" opacity=".75"/>` +
    times(9, (at) => place(w * (0.2 + (at % 3) * 0.3), h * (0.18 + Math.floor(at / 3) * 0.32), 1, photoCard(somebody(seed + (at % 3) * 50, { outfit: ['idol', 'prince', 'sailor'][Math.floor(at / 3)], eyes: luck.pick(['open', 'wink', 'happy']) }), Math.min(width, h * 0.195), seed + at), luck.between(-2, 2))) // prettier-ignore
  )
}

const desk = (w, h, luck, seed) => {
  const look = somebody(seed)
  const [screenW, screenH] = [w * 0.7, h * 0.56]
  // Clip paths are found by id, so two with the same id would make one drawing use the other's
  // outline.
  const id = unique('screen')
  // One colour for each of the five dots on the toolbar; a dot beyond the list would get undefined
  // as its fill.
  const swatches = ['#f17ba8', '#ffcf5c', '#7ed0b6', '#629bf0', '#a99af0']
  // The tablet is a group with its own origin and tilt. Its casing is 50 larger than the screen,
  // so the screen starts at 25, and the backdrop, the figure and the toolbar are all clipped to
  // that area. The pen, cup, badge and charms come after the group closes, so they use the
  // picture's coordinates and lie on top.
  return `<rect width="${w}" height="${h}" fill="${luck.pick(['#f6dfc5', '#e9e3f8', '#dce8fb'])}"/><path d="M0 ${h * 0.24}H${w}M0 ${h * 0.52}H${w}M0 ${h * 0.8}H${w}" stroke="#fff" stroke-width="5" opacity=".45"/>
    <g transform="translate(${w * 0.08} ${h * 0.1}) rotate(-4)"><rect x="8" y="16" width="${screenW + 50}" height="${screenH + 50}" rx="34" fill="#3b3470" opacity=".16"/><rect width="${screenW + 50}" height="${screenH + 50}" rx="34" fill="#3a3f63"/>
      <clipPath id="${id}"><rect x="25" y="25" width="${screenW}" height="${screenH}" rx="12"/></clipPath><g clip-path="url(#${id})"><g transform="translate(25 25)">${print(screenW, screenH, luck)}</g>
      ${place(25 + screenW / 2, 25 + screenH * 0.44, screenW / 250, halfFigure(look, { poses: ['peace', 'hip'] }))}
      <rect x="25" y="25" width="42" height="${screenH}" fill="#fff" opacity=".92"/>${times(5, (at) => `<circle cx="46" cy="${62 + at * 44}" r="13" fill="${swatches[at]}"/>`)}</g></g>
    ${place(w * 0.8, h * 0.72, w / 720, `<g transform="rotate(34)"><path d="M-13-210h26V0L0 44-13 0z" fill="#fff"/><path d="M-13-210h26v40h-26z" fill="#f7a1c0"/><path d="M-7 22H7L0 44z" fill="#3a3f63"/></g>`)}
    ${place(w * 0.2, h * 0.85, w / 1150, latte())}${place(w * 0.55, h * 0.87, w / 720, badge(somebody(seed + 9), 56, seed))}${place(w * 0.72, h * 0.91, w / 720, star(0, 0, 26) + heart(60, 8, 40))}`
}

/** Heads and light sticks before a stage; `sway` leans the sticks. */
export const crowd = (w, h, luck, sway = () => 0) => {
  // Taking the smaller ratio stops the audience from filling a low picture: at 720 by 540 the unit
  // is 0.675 instead of 1.
  const u = Math.min(w / 720, h / 800)
  // Heads stand at most 118 units apart. That makes 7 steps at a unit of 1 and 10 at 0.675, where
  // 720 / 79.65 is just above 9.
  const count = Math.ceil(w / (118 * u))
  return times(2, (row) =>
    times(count + 1, (at) => {
      // The front row is shifted by half a step, so its heads fill the gaps of the row behind. One
      // head more than there are steps takes the back row right to the picture's edge. Heads lie
      // 150 units above the bottom in the back and 60 in front.
      const [x, y] = [(w / count) * (at + row / 2), h - u * (150 - row * 90)]
      const colour = luck.pick(['#ff9cc8', '#8fd0ff', '#ffe08a', '#a5f0d8', '#d0b0ff'])
      const shade = ['#3b2b70', '#281b52'][row]
      // The stick comes before the shoulders and head so that its lower part disappears behind the
      // silhouette. `sway` gets at + row, so a caller can let the lean travel through the crowd;
      // its result is added to the random lean. Shoulders end 40 pixels below the picture, which
      // hides their lower edge.
      return `${place(x + 54 * u, y + 8 * u, u * 0.72, lightStick(colour, luck.between(-16, 20) + sway(at + row)))}<path d="M${x - 70 * u} ${h + 40}Q${x - 66 * u} ${y + 42 * u} ${x} ${y + 36 * u}T${x + 70 * u} ${h + 40}z" fill="${shade}"/><circle cx="${x}" cy="${y}" r="${43 * u}" fill="${shade}"/>`
    }),
  )
}

const concert = (w, h, luck, seed) => {
  const idol = halfFigure(guest(stage, seed, luck, { mouth: 'grin' }), { poses: ['hip', 'cheer'] })
  // Scaled by the height, unlike most figures here, so the idol keeps her share of the stage: 2.2
  // in a post 1280 high and about 0.93 in one of 540. The audience is added last and stands in
  // front of her.
  return stage(w, h, luck) + place(w / 2, h * 0.36, (h / 960) * 1.65, idol) + crowd(w, h, luck)
}

const shelf = (w, h, luck, seed) => {
  // Every entry can be called with a look, although the toy ignores it. The toy and the coloured
  // paper are moved down, by 56 and 72, to sit lower in the slot that all four kinds share.
  const things = [
    (look) => stand(look),
    (look) => figureBox(look, luck.pick(['#ffb0cb', '#a9c8ff', '#c6b6ff', '#ffdc94'])),
    () => place(0, 56, 1.5, toy(luck.pick([0, 110, 50, 170]), ['happy', 'smile'])),
    (look) => place(0, 72, 1, colourPaper(look, 150, 186, seed)),
  ]
  // About one board per 300 pixels, but never fewer than two: 960 gives 3 and 540 gives 2.
  const rows = Math.max(2, Math.round(h / 300))
  const step = (h * 0.9) / rows
  // `floor` is the upper edge of a board; at a height of 960 the boards lie at 326.4, 614.4 and
  // 902.4. Four neighbouring positions modulo 4 put each kind of thing on every board exactly
  // once, and the 3 per row shifts the order, so the same kind does not stand in one column.
  return `${room(w, h, luck)}<rect x="${w * 0.05}" y="${h * 0.04}" width="${w * 0.9}" height="${h * 0.93}" rx="20" fill="#fff" opacity=".94"/>${times(
    rows,
    (row) => {
      const floor = h * 0.04 + step * (row + 1)
      const size = step / 370
      return `<rect x="${w * 0.08}" y="${floor - step + 24}" width="${w * 0.84}" height="${step - 22}" rx="10" fill="${['#fdeaf2', '#e6f0ff', '#efe9ff', '#e0f6f1'][row % 4]}"/><rect x="${w * 0.05}" y="${floor}" width="${w * 0.9}" height="17" fill="#f1cfa4"/>${times(4, (at) => place(w * (0.19 + at * 0.205), floor - 174 * size, size, things[(at + row * 3 + seed) % 4](somebody(seed * 9 + row * 5 + at))))}`
    },
  )}`
}

const table = (w, h, colour = '#fff') =>
  `<path d="M0 ${h * 0.64}H${w}V${h}H0z" fill="${colour}"/><path d="M0 ${h * 0.64}H${w}v14H0z" fill="#e9d3c4" opacity=".6"/>`

const sweets = (w, h, luck, seed) =>
  `${cafe(w, h, luck)}${table(w, h)}${place(w * 0.3, h * 0.62, (w / 720) * 1.7, parfait())}${place(w * 0.7, h * 0.64, (w / 720) * 1.25, stand(guest(cafe, seed, luck), true))}${place(w * 0.84, h * 0.85, (w / 720) * 0.55, latte())}`

/**
 * The cafe is passed to `guest` only to look up its outfits. The scene itself lies on a cloth.
 */
const lunch = (w, h, luck, seed) =>
  `${cloth(w, h, luck)}${place(w * 0.46, h * 0.34, (w / 720) * 1.5, omelette(), -6)}${place(w * 0.74, h * 0.74, (w / 720) * 1.05, latte(), 8)}${place(w * 0.24, h * 0.72, (w / 720) * 1.15, cutOut(chibi(guest(cafe, seed, luck)), 8), -8)}`

/** One page of a comic: four panels, one story. */
const comic = (w, h, luck, seed) => {
  // Both characters are made once and reused, so readers recognise them from panel to panel. Later
  // panels copy them and change only the eyes and mouth.
  const [one, two] = [somebody(seed, { outfit: 'sailor' }), somebody(seed + 7, { outfit: 'hoodie' })]
  // Calls `inner` with the panel's own width and height and moves the result into position, so a
  // panel can use a place just as a full picture does. What sticks out is clipped, and the frame
  // follows outside the clip because it would otherwise lose the outer half of its line.
  const panel = (x, y, width, height, inner) => {
    const id = unique('panel')
    return `<clipPath id="${id}"><rect x="${x}" y="${y}" width="${width}" height="${height}" rx="5"/></clipPath><g clip-path="url(#${id})"><g transform="translate(${x} ${y})">${inner(width, height)}</g></g><rect x="${x}" y="${y}" width="${width}" height="${height}" rx="5" fill="none" stroke="#2c3050" stroke-width="5"/>`
  }
  // Drawn round its own middle, with the tail to the lower left. The bubble is 168 wide and does
  // not grow with its words: three characters at size 34 take about 102, so there is little room
  // for more than four.
  const speech = (x, y, words) =>
    `<g transform="translate(${x} ${y})"><path d="M0-44C60-44 84-24 84 0S60 44 0 44q-12 0-24-2L-50 66-44 34C-72 26-84 14-84 0-84-24-60-44 0-44z" fill="#fff" stroke="#2c3050" stroke-width="4"/><text text-anchor="middle" y="12" font-family="Noto Sans CJK SC" font-weight="700" font-size="34" fill="#2c3050">${words}</text></g>`
  // Steps of 13.85 degrees bring 26 rays almost exactly round the circle. Each starts one panel
  // width from the middle, beyond the corners, and narrows to a point at 0.3 of the width, which
  // keeps the centre free for the face.
  const rays = (width, height) => times(26, (at) => `<path transform="translate(${width / 2} ${height / 2}) rotate(${at * 13.85})" d="M-3-${width}H3L0-${width * 0.3}z" fill="#8d95c4"/>`) // prettier-ignore
  const gap = 18
  // Three gaps go across and four go down, counting the outer margins. At 720 by 960 half panels
  // are 333 wide and every panel is 296 high.
  const half = (w - gap * 3) / 2
  const tall = (h - gap * 4) / 3
  return `<rect width="${w}" height="${h}" fill="#fff"/>
    ${panel(gap, gap, w - gap * 2, tall, (a, b) => hall(a, b, luck) + place(a * 0.28, b * 0.5, 1.25, halfFigure(one, { poses: ['hip', 'wave'] })) + place(a * 0.74, b * 0.54, 1.2, halfFigure(two)) + speech(a * 0.52, 62, '早！'))}
    ${panel(gap, gap * 2 + tall, half, tall, (a, b) => `<rect width="${a}" height="${b}" fill="#ffe6ef"/>${rays(a, b)}${place(a * 0.5, b * 0.62, 2.1, halfFigure({ ...one, eyes: 'open', mouth: 'oh' }))}`)}
    ${panel(gap * 2 + half, gap * 2 + tall, half, tall, (a, b) => `<rect width="${a}" height="${b}" fill="#e6efff"/>${place(a * 0.5, b * 0.46, 1.15, figureBox(somebody(seed + 3), '#ffb0cb'))}${sparkle(40, 50, 26, '#ffcf5c')}${sparkle(a - 44, 90, 20, '#ffcf5c')}`)}
    ${panel(gap, gap * 3 + tall * 2, w - gap * 2, tall, (a, b) => sunset(a, b, luck) + place(a * 0.34, b * 0.6, 1.4, halfFigure({ ...one, eyes: 'happy', mouth: 'grin' }, { poses: ['cheer', 'down'] }), 4) + place(a * 0.66, b * 0.6, 1.4, halfFigure({ ...two, eyes: 'happy', mouth: 'grin' }, { poses: ['down', 'cheer'] }), -4) + speech(a * 0.86, 66, '买到啦'))}`
}

const stall = (w, h, luck, seed) => {
  // A landscape stall has a unit of 0.5625, so its people and goods shrink with the height while
  // the awning and counter still span the full width.
  const u = Math.min(w / 720, h / 960)
  const top = h * 0.7
  const colour = luck.pick(['#ff9fc0', '#8fb8ff', '#b6a3fb', '#86dcc9'])
  // Nine stripes, each ending in a half circle of radius w / 18. The odd number gives both outer
  // stripes the stall's colour.
  const awning = times(9, (at) => `<path d="M${(w / 9) * at} ${h * 0.03}h${w / 9}v${h * 0.09}a${w / 18} ${w / 18} 0 0 1-${w / 9} 0z" fill="${at % 2 ? '#fff' : colour}"/>`) // prettier-ignore
  const seller = (at, x, poses) =>
    place(w * x, h * 0.39, u * 1.45, halfFigure(guest(hall, seed + at, luck, at ? { eyes: 'happy' } : {}), { poses }))
  // The first three positions get large boxes, the last two get small stands. As the stands come
  // later in the list, they appear in front of the boxes.
  const onTop = [0.07, 0.5, 0.93, 0.2, 0.8].map(
    (x, at) =>
    place(w * x, top - 118 * u, u * (at < 3 ? 0.78 : 0.5), at < 3 ? figureBox(somebody(seed * 7 + at), '#a9c8ff') : place(0, 66, 1, stand(somebody(seed * 7 + at)))), // prettier-ignore
  )
  // Fits the number of badges to the unit, about 122 apart: 6 in a portrait picture and 10 in a
  // landscape one. The hearts below use the same count and so line up with them.
  const pins = Math.round(w / (122 * u))
  // Order gives the depth here. The counter covers the sellers from the waist down, the goods
  // stand before the sellers, and the awning comes last to hang in front of everything at the top.
  return `${hall(w, h, luck)}${seller(0, 0.3, ['wave', 'down'])}${seller(5, 0.7, ['down', 'peace'])}
    <path d="M0 ${top}H${w}V${h}H0z" fill="${colour}"/><path d="M0 ${top - 20 * u}H${w}v${38 * u}H0z" fill="#fff"/>${onTop.join('')}
    ${times(pins, (at) => place((w / pins) * (at + 0.5), top + 100 * u, u, badge(somebody(seed * 5 + at), 50, seed + at)))}${times(pins, (at) => heart((w / pins) * (at + 0.5), top + 215 * u, 50 * u, '#ffffffb0'))}${awning}`
}

const keepsakes = (words, colour) => (w, h, luck, seed) => {
  const u = w / 720
  return `${cloth(w, h, luck)}${place(w * 0.44, h * 0.24, u * 1.6, ticket(colour, words), -9)}${place(w * 0.82, h * 0.62, u * 1.45, lightStick('#ff9cc8', 24))}${place(w * 0.7, h * 0.6, u * 1.45, lightStick('#8fc8ff', 8))}
    ${place(w * 0.28, h * 0.66, u, photoCard(somebody(seed, { outfit: 'idol' }), 216, seed), -8)}${place(w * 0.56, h * 0.83, u, badge(somebody(seed), 78, seed), 10)}${place(w * 0.85, h * 0.88, u * 0.62, camera())}`
}

const stickers = (w, h, luck, seed) => {
  const columns = 3
  // Keeps cells close to square with three columns: 3 rows for a square post, 4 for a height of
  // 960.
  const rows = Math.round((h / w) * 3)
  const hero = somebody(seed)
  const mood = ['open', 'happy', 'wink', 'asleep']
  // Eyes and mouth run through four fixed pairs: open with smile, happy with oh, wink with cat,
  // asleep with grin. As a row has three stickers, the cycle moves on by one place per row.
  // Headwear and outfit are left to chance, and the hero stays the same person.
  return (
    print(w, h, luck) +
    times(columns * rows, (at) => {
      const look = { ...hero, eyes: mood[at % 4], mouth: ['smile', 'grin', 'cat', 'oh'][(at * 3) % 4], wears: luck.pick(['catEars', 'witch', 'crown', 'bow', 'beret', 'horns', 'frill']), outfit: luck.pick(['maid', 'idol', 'hoodie', 'sailor']) } // prettier-ignore
      return place((w / columns) * ((at % columns) + 0.5), (h / rows) * (Math.floor(at / columns) + 0.42), (w / 720) * 0.92, cutOut(chibi(look, { raise: at % 2 }), 9), luck.between(-9, 9)) // prettier-ignore
    })
  )
}

const toys = (where) => (w, h, luck) => {
  // `turn` goes to `toy` and chooses how the toy is made; the tilt on the picture is the separate
  // random value of up to 5 degrees.
  const one = (x, y, size, turn, mood) => place(w * x, h * y, (w / 720) * size, toy(turn, mood), luck.between(-5, 5))
  return `${where(w, h, luck)}${one(0.2, 0.6, 1.7, 110, ['happy', 'smile'])}${one(0.8, 0.6, 1.7, 50, ['sleep', 'o'])}${one(0.5, 0.7, 2.5, 0, ['open', 'open'])}`
}

const unboxing = (w, h, luck, seed) => {
  const u = w / 720
  // The box is drawn round 0, 0 and then moved to the middle. In its path data the minus before a
  // height also separates it from the number before, so those heights must stay positive. The
  // contents follow after the group and do not share its tilt. Nearly all show the same person;
  // only the second badge has someone else.
  return `${cloth(w, h, luck, false)}<g transform="translate(${w / 2} ${h / 2}) rotate(-3)"><path d="M${-w * 0.4}-${h * 0.36}H${w * 0.4}V${h * 0.36}H${-w * 0.4}z" fill="#e5b47c"/><path d="M${-w * 0.4}-${h * 0.36}L${-w * 0.49}-${h * 0.42}V${h * 0.42}L${-w * 0.4} ${h * 0.36}zM${w * 0.4}-${h * 0.36}L${w * 0.49}-${h * 0.42}V${h * 0.42}L${w * 0.4} ${h * 0.36}z" fill="#f3cf9f"/><rect x="${-w * 0.37}" y="${-h * 0.33}" width="${w * 0.74}" height="${h * 0.66}" fill="#c9935c"/>
    ${times(40, () => `<path d="M${luck.between(-w * 0.34, w * 0.34)} ${luck.between(-h * 0.3, h * 0.3)}q20-20 40 0t40 0" fill="none" stroke="${luck.pick(['#fff3dc', '#ffd9e6', '#dbe8ff'])}" stroke-width="7" stroke-linecap="round"/>`)}</g>
    ${place(w * 0.34, h * 0.36, u * 1.1, colourPaper(somebody(seed), 210, 250, seed), -8)}${place(w * 0.68, h * 0.37, u * 1.15, cutOut(chibi(somebody(seed, { eyes: 'happy' })), 9), 9)}${place(w * 0.3, h * 0.7, u, badge(somebody(seed, { eyes: 'wink' }), 80, seed), -10)}${place(w * 0.52, h * 0.72, u, badge(somebody(seed + 1), 66, seed + 2), 6)}${place(w * 0.74, h * 0.7, u, photoCard(somebody(seed), 120, seed + 1), 12)}`
}

/**
 * Two columns by `at % 2` and two rows by `at < 2`. Sheets are 0.4 of the height, 216 in a
 * landscape post and 288 in a square one, with 340 as the limit. The strip of tape is 32 high and
 * starts 16 above half a sheet's height, so it straddles the upper edge.
 */
const papers = (w, h, luck, seed) =>
  `${room(w, h, luck)}${times(4, (at) => {
    const [x, y] = [w * (at % 2 ? 0.73 : 0.27), h * (at < 2 ? 0.28 : 0.72)]
    return place(x, y, w / 720, `${colourPaper(somebody(seed * 6 + at), 290, Math.min(340, h * 0.4), seed + at)}<rect x="-48" y="${-Math.min(340, h * 0.4) / 2 - 16}" width="96" height="32" fill="${['#ffb3cd', '#a9c8ff', '#ffdf96', '#c3b3ff'][at]}" opacity=".85"/>`, luck.between(-4, 4)) // prettier-ignore
  })}`

/**
 * The middle of the three hangs 40 pixels lower than its neighbours.
 */
const hanging = (w, h, luck, seed) =>
  `${print(w, h, luck)}<rect y="${h * 0.1}" width="${w}" height="20" rx="10" fill="#e9c08c"/>${times(3, (at) => place(w * (0.19 + at * 0.31), h * 0.1 + (w / 720) * 190 + (at % 2) * 40, (w / 720) * 1.3, keyring(somebody(seed * 4 + at)), luck.between(-5, 5)))}`

/**
 * Shrinks a thing drawn at full size and moves it down to the hands. The shift is not scaled, but
 * offsets inside are: a badge placed at -72 ends up at 158 - 30.24, or about 128.
 */
const item = (inner) => `<g transform="translate(0 158) scale(.42)">${inner}</g>`
/**
 * Heights only; the width of a post is fixed at 720 where the list is turned into pictures.
 */
const [portrait, square, landscape, tall] = [960, 720, 540, 1280]

/** The posts, in the order in which people scroll past them. */
const posts = [
  [portrait, solo(hall, { x: 0.46, poses: ['hip', 'peace'], look: { outfit: 'prince', back: 'twinTails' } })],
  [square, badges],
  [portrait, friends(sakura)],
  [landscape, stall],
  [tall, concert],
  [portrait, abroad(sea)],
  [square, bag(room, '#b6a3fb')],
  [portrait, solo(city, { x: 0.6, size: 2.6, turn: -4, poses: ['down', 'cheek'], look: { wears: 'catEars' } })],
  [landscape, queue],
  [portrait, desk],
  [square, sweets],
  [tall, solo(festival, { y: 0.47, size: 2.3, poses: ['hip', 'wave'], look: { wears: 'flower', back: 'buns' } })],
  [portrait, cards],
  [portrait, solo(stage, { x: 0.52, size: 2.1, poses: ['peace', 'cheer'], look: { mouth: 'grin' } })],
  [square, toys(sea)],
  [portrait, trio(hall)],
  [landscape, gaze(sunset, 0.36, 1.5)],
  [portrait, shelf],
  [square, solo(print, { size: 3, y: 0.53, poses: ['down', 'down'], look: { wears: 'witch', eyes: 'wink' } })],
  [portrait, comic],
  [portrait, solo(sea, { x: 0.4, poses: ['wave', 'hip'], turn: 3 })],
  [square, lunch],
  [tall, gaze(festival, 0.5, 2)],
  [portrait, keepsakes('漫展', '#7aa8f6')],
  [landscape, friends(hall, 1.4)],
  [square, stickers],
  [portrait, solo(winter, { size: 2.3, poses: ['cheek', 'cheek'], look: { eyes: 'happy' } })],
  [portrait, unboxing],
  [square, abroad(sakura)],
  [portrait, solo(cafe, { poses: ['hold', 'hold'], holds: item(parfait()), look: { outfit: 'maid', wears: 'frill' } })],
  [landscape, papers],
  [portrait, bag(sakura, '#ff9fc0')],
  [portrait, friends(stage)],
  [square, hanging],
  [tall, queue],
  [portrait, solo(sunset, { x: 0.56, size: 2.5, poses: ['down', 'peace'], look: { outfit: 'sailor' } })],
  [landscape, concert],
  [square, desk],
  [portrait, gaze(sea, 0.6, 2)],
  [portrait, badges],
  [square, friends(cafe, 1.9)],
  [portrait, solo(print, { size: 2.3, poses: ['hold', 'hold'], holds: item(place(0, 0, 1.6, toy(110, ['happy', 'smile']))), look: { wears: 'bow' } })], // prettier-ignore
  [landscape, shelf],
  [tall, trio(sakura)],
  [square, unboxing],
  [portrait, abroad(city)],
  [
    portrait,
    solo(hall, { x: 0.56, poses: ['cheer', 'hip'], look: { outfit: 'maid', wears: 'catEars', mouth: 'cat' } }),
  ],
  [square, papers],
  [portrait, sweets],
  [landscape, toys(sakura)],
  [portrait, stickers],
  [portrait, solo(festival, { x: 0.42, size: 2.6, turn: 4, poses: ['peace', 'down'] })],
  [square, cards],
  [portrait, stall],
  [tall, solo(winter, { y: 0.5, size: 2.2, poses: ['wave', 'down'], look: { back: 'long' } })],
  [square, gaze(city, 0.42, 1.7)],
  [portrait, solo(room, { size: 2.1, poses: ['hold', 'hold'], holds: item(place(0, -72, 1.02, badge(somebody(77), 90, 4))), look: { outfit: 'hoodie', wears: 'headphones' } })], // prettier-ignore
  [landscape, keepsakes('同好会', '#f48fb5')],
  [portrait, friends(winter)],
  [
    square,
    solo(sakura, { size: 2.9, y: 0.55, x: 0.45, poses: ['cheek', 'down'], look: { eyes: 'asleep', mouth: 'calm' } }),
  ],
]

const avatar = (number) => (w, h, luck) => {
  // Picked before the special cases below, even though they do not use it. `print` fills three of
  // the nine entries to make plain patterned backgrounds more frequent. The tests after it run in
  // order and the first match ends the function.
  const where = luck.pick([print, print, print, sakura, sea, city, sunset, festival, winter])
  // Holds for 9, 19, 29 and 39. Numbers count from zero, while file names count from one, so these
  // become the pictures 10, 20, 30 and 40.
  if (number % 10 === 9) return print(w, h, luck) + place(w / 2, h * 0.6, w / 150, toy(luck.pick([0, 110, 50, 170]), luck.pick([['open', 'smile'], ['happy', 'open'], ['sleep', 'o']]))) // prettier-ignore
  if (number % 7 === 3) return print(w, h, luck) + place(w / 2, h * 0.42, w / 300, cutOut(chibi(somebody(number + 200), { raise: true }), 9)) // prettier-ignore
  if (number === 22) return sea(w, h, luck)
  if (number === 17) return cloth(w, h, luck) + place(w / 2, h / 2, w / 340, latte())
  if (number === 34) return cloth(w, h, luck) + place(w * 0.5, h * 0.53, w / 400, omelette())
  // The usual portrait. Dividing by a smaller number makes the figure larger: at 160 wide the
  // scale lies between about 0.86 and 1.07.
  return where(w, h, luck) + place(w * luck.between(0.45, 0.55), h * 0.53, w / luck.between(150, 185), halfFigure(somebody(number + 200), { poses: ['down', luck.pick(['down', 'peace'])] }), luck.between(-7, 7)) // prettier-ignore
}

/**
 * Title, line below it and background. Any function that takes width, height and chance can be the
 * third, which is why `cloth` works here too; it has no entry in `dress`, so its guests wear what
 * their seeds give them.
 */
const banners = [
  ['夏日漫展', '和同好在海边见面', sea],
  ['拼团上新', '新一季立牌与吧唧', print],
  ['晒谷大赛', '把你的宝贝摆出来', room],
  ['社团招新', '一起画，一起唱', sakura],
  ['舞台之夜', '带上你的应援棒', stage],
  ['冬日市集', '暖暖的手作摊位', winter],
  ['祭典返图', '穿上浴衣去看烟花', festival],
  ['漫展攻略', '排队也有好心情', hall],
  ['新人福利', '做任务，领优惠券', cloth],
]
const banner =
  ([title, line, where]) =>
  (w, h, luck, seed) => {
    // Painting the stroke before the fill keeps the outline from eating into the characters. Its
    // width follows the size, about 9.4 for the title and 3.6 for the line. Text starts at 40 and
    // is added after the figures, so it stays readable if the two meet.
    const words = (size, y, weight, text) => `<text x="40" y="${y}" font-family="Noto Sans CJK SC" font-weight="${weight}" font-size="${size}" fill="#fff" stroke="#3b3f86" stroke-opacity=".55" stroke-width="${size / 7}" stroke-linejoin="round" paint-order="stroke">${text}</text>` // prettier-ignore
    return `${where(w, h, luck)}${place(w * 0.85, h * 0.52, 1.15, halfFigure(guest(where, seed + 20, luck), { poses: ['down', 'wave'] }), -3)}${place(w * 0.64, h * 0.5, 1.15, halfFigure(guest(where, seed + 31, luck, { eyes: 'happy' }), { poses: ['peace', 'down'] }), 4)}${words(66, 140, 900, title)}${words(25, 188, 700, line)}`
  }

/**
 * Everything is drawn round 0, 0, since `ware` moves it to the middle of the picture. The toy
 * changes with every eighth seed because this list has eight entries: its three appearances in
 * `wares` have the seeds 93, 101 and 117 and get 170, 0 and 50.
 */
const goods = [
  (seed) => place(0, -10, 1.3, stand(somebody(seed))),
  (seed) => badge(somebody(seed), 176, seed),
  (seed) => colourPaper(somebody(seed), 320, 380, seed),
  (seed) => place(0, 20, 2.5, toy([0, 110, 50, 170][Math.floor(seed / 8) % 4], ['happy', 'smile'])),
  (seed) => place(0, 6, 1.35, keyring(somebody(seed))),
  (seed) => place(0, -8, 1.25, figureBox(somebody(seed), ['#ffb0cb', '#a9c8ff', '#c6b6ff'][seed % 3])),
  (seed) => place(-70, 0, 1, photoCard(somebody(seed), 200, seed), -9) + place(70, 10, 1, photoCard(somebody(seed + 1), 200, seed + 1), 8), // prettier-ignore
  (seed) => place(-84, 14, 1.05, stand(somebody(seed))) + place(84, 14, 1.05, stand(somebody(seed + 2), true)),
]
/** What comes as a set, in a bag or on a sheet. */
const sets = [
  (seed) => place(-92, 60, 1, badge(somebody(seed), 92, seed), -8) + place(92, 60, 1, badge(somebody(seed + 1), 92, seed + 1), 8) + place(0, -70, 1, badge(somebody(seed + 2), 104, seed + 2)), // prettier-ignore
  (seed) => place(0, 0, 1.05, stickerSheet(somebody(seed), ['bow', 'catEars', 'none', 'crown', 'star']), -4),
  (seed) => place(0, 20, 0.74, badgeBag(Array.from({ length: 12 }, (_, at) => somebody(seed + (at % 3))), ['#b6a3fb', '#ff9fc0', '#8fb8ff'][seed % 3], seed)), // prettier-ignore
  (seed) => place(-6, 0, 1, book(somebody(seed), 280, 370, seed, ['#f48fb5', '#7aa8f6', '#a58df0'][seed % 3]), -3),
  (seed) => times(3, (at) => place(at * 96 - 96, Math.abs(at - 1) * 22, 0.72, colourPaper(somebody(seed + at), 250, 340, seed + at), at * 9 - 9)), // prettier-ignore
  () => place(-88, 66, 1.1, tape('#ffb3cd', '#f17ba8')) + place(90, 66, 1.1, tape('#a9c8ff', '#629bf0')) + place(0, -70, 1.2, tape('#ffdf96', '#f4b04d')), // prettier-ignore
  (seed) => times(3, (at) => place(at * 124 - 124, 10 + (at % 2) * 26, 0.86, figureBox(somebody(seed + at), ['#ffb0cb', '#c6b6ff', '#a9c8ff'][at]))), // prettier-ignore
  (seed) => place(-30, 90, 1.5, lightStick('#ff9cc8', -22)) + place(30, 90, 1.5, lightStick('#8fc8ff', 16)) + place(104, 100, 0.9, badge(somebody(seed), 74, seed)), // prettier-ignore
]
/**
 * Forty entries in the order of their file numbers. Repeated drawings get another seed from their
 * position, so the same kind of ware comes back with other people; the tapes ignore the seed and
 * change only in their background.
 */
const wares = [...goods, ...goods, ...sets, ...goods, ...sets]
const ware = (draw, number) => (w, h, luck) => print(w, h, luck) + place(w / 2, h / 2, w / 480, draw(number + 90))

/**
 * Chance and seed both come from the position in the list, so inserting an entry renames and
 * redraws all that follow. Adding at the end leaves the earlier pictures as they are. Every kind
 * starts again from the same numbers.
 */
const numbered = (kind, list) =>
  list.map(([width, height, draw], at) => {
    const inner = draw(width, height, dice(at + 5), at + 1)
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${inner}</svg>`
    // Two digits keep the names in order when sorted as text, up to 99 per kind. `svg` holds
    // markup although the name ends in webp.
    return { name: `${kind}-${String(at + 1).padStart(2, '0')}.webp`, width, height, svg: withMascot(svg) }
  })

/**
 * Drawing starts only when this is called, and gives 60 posts, 40 avatars, 9 banners, 40 goods and
 * 2 codes. Each line brings its list into the form that `numbered` expects: width, height and a
 * function taking width, height, chance and number.
 */
export const worldPictures = () => [
  ...numbered('post', posts.map(([height, draw]) => [720, height, draw])),
  ...numbered('avatar', Array.from({ length: 40 }, (_, at) => [160, 160, avatar(at)])),
  ...numbered('banner', banners.map((words) => [690, 280, banner(words)])),
  ...numbered('goods', wares.map((draw, at) => [480, 480, ware(draw, at)])),
  ...numbered('code', ['#3f7fe0', '#2f9482'].map((colour) => [480, 600, payeeCode(colour)])),
] // prettier-ignore
