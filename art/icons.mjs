import { readdirSync, readFileSync } from 'node:fs'
import { inside } from './mascot.mjs'

const folder = new URL('icons/', import.meta.url)

/** The line icons' markup by name. */
export const icons = Object.fromEntries(
  readdirSync(folder)
    .sort()
    .map((file) => [file.replace('.svg', ''), inside(readFileSync(new URL(file, folder), 'utf8'))]),
)

const ink = '#5a5f73'
export const dark = { line: '#1d2030' }
export const grey = { line: '#80869b' }

/** One line icon as a drawing of its own. `tile` puts it on a rounded ground. */
export function iconSvg(name, { line = ink, fill = 'none', tile, size = 96 } = {}) {
  const ground = tile
    ? `<defs><linearGradient id="tile" x2=".6" y2="1"><stop stop-color="${tile[0]}"/><stop offset="1" stop-color="${tile.at(-1)}"/></linearGradient></defs><rect width="24" height="24" rx="8.5" fill="url(#tile)"/>`
    : ''
  const place = tile ? ' transform="translate(5.4 5.4) scale(.55)"' : ''
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 24 24">${ground}<g fill="${fill}" stroke="${line}" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"${place}>${icons[name]}</g></svg>`
}

const pale = { pink: '#fdeaf2', blue: '#e6f0ff', mint: '#e0f6f1', violet: '#efe9ff', amber: '#fff3dc' }
const deep = { pink: '#f17ba8', blue: '#3f7fe0', mint: '#2f9482', violet: '#7a63d6', amber: '#b97a12' }
const soft = (colour) => ({ line: deep[colour], tile: [pale[colour]] })
const bright = (...tile) => ({ line: '#fff', tile })
/** Lies on a ground of the same colour. */
const glass = (line) => ({ line, tile: ['#ffffffc2'] })
const [rose, sky, grape, leaf] = [
  bright('#ffa3c4', '#f17ba8'),
  bright('#8fbcff', '#5b92ec'),
  bright('#b3a4fb', '#7a63d6'),
  bright('#7fd8c3', '#3db39e'),
]

/** The app's picture files that are one line icon: icon and colours by path. */
export const iconPictures = {
  TwoLike: ['heart', soft('pink')],
  Follow: ['me', soft('blue')],
  Comment: ['chat', soft('mint')],
  search: ['search', grey],

  'article/Aite': ['at'],
  'article/Gallery': ['photo'],
  'article/Smile': ['smile'],
  'article/Like': ['heart'],
  'article/LikeFile': ['heart', { line: '#f17ba8', fill: '#f17ba8' }],
  'article/star': ['star'],
  'article/starFile': ['star', { line: '#f4b04d', fill: '#f4b04d' }],
  'article/comment': ['chat'],
  'article/planet': ['planet', { line: '#7a63d6', fill: '#efe9ff' }],
  'article/share': ['share'],
  'article/timing': ['clock', grey],
  'article/writing': ['pen', grey],

  'message/BlackAdd': ['plus', dark],
  'message/Camera': ['camera'],
  'message/Clothes': ['shirt'],
  'message/Gallery': ['photo'],
  'message/MoreSettings': ['more', dark],
  'message/Smile': ['smile', dark],
  'message/createdGroup': ['plus', dark],
  'message/system': ['bell', bright('#86b5fb', '#8d86f0')],

  'SameCity/comiccon': ['flag', glass('#62677c')],
  'SameCity/Societies': ['users', glass('#24559f')],
  'SameCity/circle': ['planet', glass('#5a41b4')],
  'SameCity/Setuptall': ['stall', glass('#85530a')],
  'SameCity/Ban': ['mute'],
  'SameCity/Block': ['block'],
  'SameCity/Remove': ['trash'],
  'Societies/Discover': ['search', bright('#8fbcff', '#7a63d6')],
  'Societies/calendar': ['calendar', soft('blue')],
  'Societies/createdClub': ['users', soft('violet')],
  'Societies/report': ['flag', grey],
  'cicrcle/cicrcleIcon': ['planet', soft('violet')],

  'PersonalSettings/draft': ['edit'],
  'PersonalSettings/ShoppingCart': ['cart'],
  'PersonalSettings/Order': ['box'],
  'PersonalSettings/wallet': ['wallet'],
  'PersonalSettings/GroupBuy': ['group'],
  'PersonalSettings/SettingUp': ['stall'],
  'PersonalSettings/InvitationCode': ['send'],
  'PersonalSettings/Scan': ['scan'],
  'PersonalSettings/Feedback': ['chat'],
  'PersonalSettings/setup': ['settings'],
  'profileIcon/report': ['flag'],
  'profileIcon/Block': ['block'],

  'group/coupon': ['coupon'],
  'group/gift': ['gift'],
  // Two screens spell this name differently; both files must stay alike for disks that ignore case.
  'group/Gift': ['gift'],
  'group/info-circle': ['info'],
  'group/map': ['truck'],
  'group/chat': ['chat'],
  'group/lock': ['lock'],
  'group/position': ['pin', { line: '#3db39e' }],
  'group/HelpShare': ['share', soft('pink')],
  'group/Postage': ['truck', { line: '#3db39e' }],
  'group/addCopy': ['copy', soft('violet')],
  'group/draft': ['edit', soft('amber')],
  'group/CopyGroup': ['copy'],
  'group/DataOverview': ['chart'],
  'group/EditGroupBuy': ['edit'],
  'group/Flow': ['flag'],
  'group/Immediate': ['store'],
  'group/deleteGroup': ['trash', { line: '#f54945' }],
  'group/ExcelIcon': ['list', leaf],
  'groupHome/StockpilingIcon': ['box', sky],
  'ShippingTemplate/delete': ['trash', grey],
  'ShippingTemplate/edit-outline': ['edit', grey],

  'Stall/star-fill': ['star', { line: '#fff', fill: '#fff', tile: ['#ffd27d', '#f4a53d'] }],
  'Stall/StallIcon': ['stall', sky],
  'Stall/ScanCode': ['scan', grape],
  'Stall/QRcode': ['qr', rose],
  'Stall/SettingAdmin': ['plus', { line: '#9aa0b3', tile: ['#f1f1f5'] }],
  'Stall/ShoppingBag': ['group', soft('blue')],
  'Stall/orderIcon': ['list', soft('blue')],
  'Stall/Products': ['box'],
  'process/queue-verify': ['qr'],
  'order/OrderTransfer': ['swap', soft('violet')],
  'order/Alipay': ['wallet', bright('#7fb0f8', '#3f7fe0')],

  'check-in/calendar': ['calendar', soft('blue')],
  'check-in/gift': ['gift', rose],
  'check-in/makeup-action-icon': ['coupon', soft('amber')],
  'newcomer-coupon/rule': ['info', soft('blue')],
  'newcomer-coupon/task': ['coupon', rose],
}
