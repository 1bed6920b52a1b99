/** The app's own pictures that are put together from the mascot, the icons and the places. */
import { toy } from './goods.mjs'
import { icons } from './icons.mjs'
import { pellu, withMascot } from './mascot.mjs'
import { dice, heart, place, sparkle, star, times } from './paint.mjs'
import { halfFigure, somebody } from './people.mjs'
import { festival, hall, print, sakura } from './places.mjs'

/**
 * Sets no `viewBox`, so one unit in the markup is one pixel of the given size. Callers write their
 * coordinates against the very width and height they pass; a new size alone would crop the picture
 * or leave it partly empty, not scale it. withMascot receives the complete SVG string, so it has
 * to come last.
 */
const drawing = (width, height, inner) =>
  withMascot(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${inner}</svg>`)
/**
 * Takes `x` and `y` as the middle of the icon and shifts by half its size, since the icons are
 * scaled as if drawn in a box of 24 units. Size 32 at 124, 122 gives a shift to 108, 106 and a
 * scale of 1.33. The stroke grows along with it, to about 2.8 here. The name must be a key of
 * `icons`, or the word undefined lands in the markup.
 */
const symbol = (name, x, y, size, colour) =>
  `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})" fill="none" stroke="${colour}" stroke-width="2.1" stroke-linecap="round" stroke-linejoin="round">${icons[name]}</g>`

/** The mascot with what happened to an order. */
const mood = (eyes, mouth, icon, colour) =>
  drawing(160, 160, `<g transform="translate(8 6) scale(1.06)">${pellu(eyes, mouth)}</g><circle cx="124" cy="122" r="32" fill="#fff"/><circle cx="124" cy="122" r="27" fill="${colour}"/>${symbol(icon, 124, 122, 32, '#fff')}`) // prettier-ignore

const stamp = (words, colour) =>
  drawing(200, 200, `<g transform="translate(100 100) rotate(-16)" fill="none" stroke="${colour}"><circle r="84" stroke-width="7"/><circle r="70" stroke-width="2.6" stroke-dasharray="6 6"/><path d="M-78-27H78M-78 27H78" stroke-width="4"/></g><text x="100" y="114" transform="rotate(-16 100 100)" text-anchor="middle" font-family="Noto Sans CJK SC" font-weight="900" font-size="${words.length > 3 ? 32 : 40}" fill="${colour}">${words}</text>${star(72, 48, 9, colour)}${star(130, 152, 9, colour)}`) // prettier-ignore

/** What a buyer does at a stall with a queue. */
function stallSteps() {
  // Each entry holds the icon, the words and the colour, in reading order from left to right. The
  // spacing, the width of 690 and the test that ends the arrows are all set for four entries, so a
  // fifth step means changing those as well.
  const steps = [['qr', '扫码取号', '#f17ba8'], ['cart', '排队选购', '#f4a53d'], ['wallet', '按号付款', '#5b92ec'], ['gift', '到摊领取', '#3db39e']] // prettier-ignore
  const one = ([icon, words, colour], at) => {
    // Middles fall at 94, 261, 428 and 595. With the white ring of radius 50 the row runs from 44
    // to 645, which leaves nearly equal margins in a picture 690 wide.
    const x = 94 + at * 167
    // Runs from x + 64 to a tip at x + 98, between this ring's edge at x + 50 and the next one's
    // at x + 117. The last step has nothing to point to and gets an empty string.
    const arrow = at < 3 ? `<path d="M${x + 64} 108h34m-10-10 10 10-10 10" fill="none" stroke="#b9cdf5" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>` : '' // prettier-ignore
    return `<circle cx="${x}" cy="108" r="50" fill="#fff"/><circle cx="${x}" cy="108" r="42" fill="${colour}"/>${symbol(icon, x, 108, 48, '#fff')}<text x="${x}" y="196" text-anchor="middle" font-family="Noto Sans CJK SC" font-weight="700" font-size="25" fill="#5a5f73">${words}</text>${arrow}`
  }
  // Joined explicitly because an array placed straight into a template would put commas between
  // the steps. The background goes first, as later shapes in an SVG cover earlier ones.
  return drawing(690, 250, `<rect width="690" height="250" rx="28" fill="#eaf1ff"/>${steps.map(one).join('')}`) // prettier-ignore
}

/**
 * Positions and lengths are shares of `size`, so the composition stays the same at any size. At
 * 240 the toy sits at 120, 124.8 with a scale of about 1.14, the sparkle at 33.6, 48 and the heart
 * at 208.8, 48.
 */
const goods = (size) =>
  drawing(size, size, `<rect width="${size}" height="${size}" fill="#eef3fe"/>${place(size / 2, size * 0.52, size / 210, toy(0, ['happy', 'smile']))}${sparkle(size * 0.14, size * 0.2, size * 0.06, '#ffcf5c')}${heart(size * 0.87, size * 0.2, size * 0.1, '#f7a9c6')}`) // prettier-ignore

const blocked = drawing(480, 400, `<ellipse cx="240" cy="350" rx="170" ry="18" fill="#dde6f8"/><circle cx="240" cy="190" r="160" fill="#fdebf2"/>${place(240, 200, 1.9, toy(0, ['sad', 'sad']))}<circle cx="352" cy="284" r="50" fill="#fff"/>${symbol('block', 352, 284, 92, '#f17ba8')}`) // prettier-ignore

/** A wide picture above a lottery: presents that fly, or a bear to comfort. */
const lottery = (won) =>
  drawing(750, 420, `${won ? festival(750, 420, dice(4)) : print(750, 420, dice(9))}${times(won ? 5 : 0, (at) => `<g transform="translate(${80 + at * 148} ${at % 2 ? 120 : 70}) rotate(${at * 23 - 40})"><rect x="-30" y="-30" width="60" height="60" rx="13" fill="${['#ff9cc4', '#8fb8ff', '#ffd27d', '#b3a4fb', '#86dcc9'][at]}"/>${symbol('gift', 0, 0, 42, '#fff')}</g>`)}${place(375, 282, 1.6, toy(0, won ? ['happy', 'open'] : ['sad', 'sad']))}`) // prettier-ignore

const poster = drawing(750, 420, `${hall(750, 420, dice(12))}${place(230, 210, 1.35, halfFigure(somebody(3, { outfit: 'idol', eyes: 'open' }), { poses: ['wave', 'hip'] }))}${place(520, 220, 1.35, halfFigure(somebody(18, { outfit: 'prince', eyes: 'happy' }), { poses: ['hip', 'peace'] }))}`) // prettier-ignore

const party = drawing(360, 300, `${place(180, 180, 1.25, toy(0, ['happy', 'open']))}${times(26, (at) => {
  const { between, pick } = dice(at + 70)
  return `<rect width="${between(8, 16)}" height="8" rx="3" transform="translate(${between(14, 340)} ${between(10, 210)}) rotate(${between(0, 180)})" fill="${pick(['#ff9cc4', '#8fb8ff', '#ffd27d', '#b3a4fb', '#86dcc9'])}"/>`
})}${star(62, 70, 20)}${star(304, 84, 16, '#f7a9c6')}`) // prettier-ignore

const present = drawing(240, 240, `<rect x="52" y="108" width="136" height="100" rx="16" fill="#ffb3cd"/><rect x="40" y="82" width="160" height="42" rx="13" fill="#f17ba8"/><rect x="106" y="82" width="28" height="126" fill="#fff0bf"/><path d="M120 82C96 26 46 34 58 62c7 16 36 20 62 20s55-4 62-20c12-28-38-36-62 20z" fill="#ffcf5c" stroke="#f4b04d" stroke-width="5" stroke-linejoin="round"/>${sparkle(34, 48, 15, '#b3a4fb')}${sparkle(208, 150, 12, '#8fb8ff')}`) // prettier-ignore

const book = drawing(320, 280, `<g fill="none" stroke="#fff" stroke-width="13" stroke-linecap="round" stroke-linejoin="round" opacity=".8"><path d="M160 70C130 44 84 38 40 46V218C84 210 130 216 160 242 190 216 236 210 280 218V46C236 38 190 44 160 70zM160 70V242M74 92q28-3 52 10M74 132q28-3 52 10M246 92q-28-3-52 10"/></g>${star(222, 156, 24, '#ffffffcc')}`) // prettier-ignore

const [amber, blue, mint, violet, grey] = ['#f4a53d', '#5b92ec', '#3db39e', '#8f7be6', '#9aa0b3']
/**
 * Values are drawn when the module loads, not on demand. The constants used here, such as `poster`
 * and the colours, must therefore stand above this object, or reading them would throw. Colours
 * follow the state: amber while payment or review is open, blue while goods are still to be sent
 * or received, mint for done, grey for cancelled or closed.
 */
export const scenes = {
  'order/AwaitingPayment': mood('open', 'smile', 'wallet', amber),
  'order/AwaitingShipment': mood('open', 'o', 'box', blue),
  'order/UnderReview': mood('open', 'o', 'clock', amber),
  'StallOrderStatus/AwaitingPayment': mood('open', 'smile', 'wallet', amber),
  'StallOrderStatus/PendingVerification': mood('open', 'o', 'qr', violet),
  'StallOrderStatus/AwaitingReceipt': mood('happy', 'smile', 'gift', blue),
  'StallOrderStatus/Completed': mood('happy', 'open', 'check', mint),
  'StallOrderStatus/TransactionCancelled': mood('sad', 'sad', 'close', grey),
  'order/withdraw': stamp('已取消', grey),
  'Stall/closure': stamp('已关闭', grey),
  'Stall/WrittenOffIcon': stamp('已核销', mint),
  'Stall/process': stallSteps(),
  'Societies/fireworks': party,
  'check-in/box': present,
  'group/book': book,
  'group/commodity': goods(240),
  goodsImage: goods(240),
  homeCar: poster,
  'lottery/RaffleBackground': lottery(true),
  'lottery/NotWinner': lottery(false),
  'default-background': drawing(750, 560, sakura(750, 560, dice(21))),
  'profileIcon/BlockedListDisplay': blocked,
}
