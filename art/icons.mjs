/*
 * Turns small line drawings into complete SVG pictures, keyed by the path under which the app
 * looks for them. The drawings are read from two folders when the module loads, and three tables
 * then say which drawing a path shows and in what colours. iconSvg joins the two, and the result
 * is one object that make.mjs renders to PNG files. The bare markup of the first folder is
 * exported too, since make.mjs writes the app's own icon module from it.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { inside } from './mascot.mjs'

/** The markup of a folder's drawings by name. */
function read(path) {
  // The path must end in a slash. Without it, a file name resolved against this address would
  // replace the folder's name instead of being added to it.
  const folder = new URL(path, import.meta.url)
  const markup = (file) => inside(readFileSync(new URL(file, folder), 'utf8'))
  // Sorting keeps the order independent of the file system, and with it the order of the icon
  // module that make.mjs writes. Whatever lies in the folder is read, so it should hold SVG files
  // alone.
  return Object.fromEntries(
    readdirSync(folder)
      .sort()
      .map((file) => [file.replace('.svg', ''), markup(file)]),
  )
}

/** The line icons, which the app has compiled in. */
export const icons = read('icons/')
/** What only picture files show, beside them. */
const drawings = { ...icons, ...read('lines/') }

/**
 * The line colour where a look names none, and also the fill of the filled icons.
 */
const ink = '#5a5f73'
const dark = { line: '#1d2030' }
const grey = { line: '#80869b' }

/**
 * One line drawing as a picture of its own. `tile` puts it on a rounded ground, 80rpx wide or more where it is shown;
 * `scale` leaves room around it.
 */
function iconSvg(name, { line = ink, fill = 'none', tile, scale = tile ? 0.55 : 1, size = tile ? 160 : 96 }) {
  // A tile changes two defaults: the drawing shrinks to 0.55 and the picture grows from 96 to 160
  // pixels. Both read tile, so it has to stand before them in the parameter list. A value given by
  // the look wins over either.
  const ground = tile ? `<rect width="24" height="24" rx="8.5" fill="${tile}"/>` : ''
  // Moves the shrunken drawing back to the middle of the 24 box: a scale of 0.55 gives an edge of
  // 5.4, so it runs from 5.4 to 18.6. The plus turns the rounded text into a number again, which
  // drops trailing zeros.
  const edge = +(12 - 12 * scale).toFixed(2)
  const place = scale === 1 ? '' : ` transform="translate(${edge} ${edge}) scale(${scale})"`
  // The drawings inherit fill and stroke from this group unless they set their own. The stroke
  // shrinks with the scale: on a tile 1.8 becomes 0.99 units, about 6.6 of 160 pixels. A name
  // without a drawing raises no error and puts the word undefined into the picture.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 24 24">${ground}<g fill="${fill}" stroke="${line}" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"${place}>${drawings[name]}</g></svg>`
}

/**
 * Must have the same names as the deep colours below, because soft() looks up one name in both.
 */
const pale = { pink: '#fdeaf2', blue: '#e6f0ff', mint: '#e0f6f1', violet: '#efe9ff', amber: '#fff3dc' }
const deep = { pink: '#f17ba8', blue: '#3f7fe0', mint: '#2f9482', violet: '#7a63d6', amber: '#b97a12' }
/**
 * A name missing among the pale colours would leave the tile undefined, and iconSvg would then
 * draw a bare icon at full size.
 */
const soft = (colour) => ({ line: deep[colour], tile: pale[colour] })
/** Lies on a ground of the same colour. */
const glass = (line) => ({ line, tile: '#ffffffc2' })
/** Fills the circle of a share sheet as its line icons do. */
const inCircle = { line: '#858585', scale: 0.46, size: 160 }

/** Shown as they are: drawing and colours by path. */
const painted = {
  TwoLike: ['heart', soft('pink')],
  Follow: ['me', soft('blue')],
  Comment: ['chat', soft('mint')],

  'article/planet': ['planet', { line: '#7a63d6', fill: '#efe9ff' }],

  'message/BlackAdd': ['plus', dark],
  'message/Camera': ['camera', {}],
  'message/Clothes': ['shirt', {}],
  'message/Gallery': ['photo', {}],
  'message/MoreSettings': ['more', dark],
  'message/Smile': ['smile', dark],
  'message/createdGroup': ['plus', dark],
  'message/system': ['bell', soft('blue')],

  'SameCity/comiccon': ['flag', glass('#62677c')],
  'SameCity/Societies': ['users', glass('#24559f')],
  'SameCity/circle': ['planet', glass('#5a41b4')],
  'SameCity/Setuptall': ['stall', glass('#85530a')],
  'SameCity/Ban': ['mute', {}],
  'SameCity/Block': ['block', {}],
  'SameCity/Remove': ['trash', {}],
  'Societies/Discover': ['search', soft('violet')],
  'Societies/calendar': ['calendar', soft('blue')],
  'Societies/report': ['flag', grey],

  'profileIcon/report': ['flag', inCircle],
  'profileIcon/Block': ['block', inCircle],

  'group/position': ['pin', { line: '#3db39e' }],
  'group/ExcelIcon': ['table', glass('#2f9482')],

  'Stall/ShoppingBag': ['group', soft('blue')],
  'Stall/orderIcon': ['list', soft('blue')],
  'order/OrderTransfer': ['swap', soft('violet')],
  'order/Alipay': ['wallet', { line: '#fff', tile: '#5b95ec' }],

  'check-in/calendar': ['calendar', soft('blue')],
  'check-in/gift': ['gift', soft('pink')],
  'check-in/makeup-action-icon': ['coupon', soft('amber')],
  'newcomer-coupon/rule': ['info', soft('blue')],
  'newcomer-coupon/task': ['coupon', soft('pink')],
}

/** Shown in the colour of the words beside them, by `LinePicture`: drawing by path. */
const lines = {
  search: 'search',

  'article/Aite': 'at',
  'article/Gallery': 'image',
  'article/Smile': 'smile',
  'article/Like': 'heart',
  'article/star': 'star',
  'article/comment': 'chat',
  'article/share': 'share',
  'article/timing': 'clock',
  'article/writing': 'pen',

  'Societies/createdClub': 'users',
  'cicrcle/cicrcleIcon': 'planet',

  'PersonalSettings/draft': 'edit',
  'PersonalSettings/ShoppingCart': 'cart',
  'PersonalSettings/Order': 'list',
  'PersonalSettings/wallet': 'wallet',
  'PersonalSettings/GroupBuy': 'group',
  'PersonalSettings/SettingUp': 'stall',
  'PersonalSettings/InvitationCode': 'userPlus',
  'PersonalSettings/Scan': 'scan',
  'PersonalSettings/Feedback': 'pen',
  'PersonalSettings/setup': 'settings',

  'group/coupon': 'coupon',
  'group/gift': 'gift',
  'group/info-circle': 'info',
  'group/map': 'truck',
  'group/chat': 'chat',
  'group/lock': 'lock',
  'group/HelpShare': 'share',
  'group/Postage': 'truck',
  'group/addCopy': 'copy',
  'group/draft': 'edit',

  'group/Schedule': 'table',
  'group/margin': 'layers',
  'group/Announcement': 'photo',
  'group/StockUp': 'box',
  'group/EditGroupBuy': 'pen',
  'group/OffTheShelf': 'bagDown',
  'group/ShelfClick': 'bagUp',
  'group/Immediate': 'stop',
  'group/Flow': 'cancel',
  'group/deleteGroup': 'trash',
  'group/CopyGroup': 'copy',
  'group/ArrivalStatus': 'truck',
  'group/DataOverview': 'chart',
  'group/Conversion': 'checklist',
  'group/AddTailMoney': 'coin',
  'group/Transfer': 'swap',
  'group/Mark': 'tag',
  'group/ExportExcel': 'sheetDown',

  'groupHome/StockpilingIcon': 'box',
  'ShippingTemplate/delete': 'trash',
  'ShippingTemplate/edit-outline': 'edit',

  'Stall/StallIcon': 'stall',
  'Stall/ScanCode': 'scan',
  'Stall/QRcode': 'qr',
  'Stall/SettingAdmin': 'userPlus',
  'Stall/Products': 'bag',
  'process/queue-verify': 'ticket',
}
/**
 * Fill and line are both ink here, so the outline melts into the shape. Heart and star are the
 * drawings that article/Like and article/star use, which keeps both states the same in outline.
 * These entries are merged last, so a path that also stood in another table would take its picture
 * from here.
 */
const filled = { 'article/LikeFile': 'heart', 'article/starFile': 'star', 'Stall/star-fill': 'star' }

/** The app's picture files that are one line drawing: their markup by path. */
export const iconPictures = Object.fromEntries([
  ...Object.entries(painted).map(([path, [name, look]]) => [path, iconSvg(name, look)]),
  ...Object.entries(lines).map(([path, name]) => [path, iconSvg(name, {})]),
  ...Object.entries(filled).map(([path, name]) => [path, iconSvg(name, { fill: ink })]),
])
