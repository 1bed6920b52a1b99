import { encode } from 'uqr'
import { place } from './paint.mjs'
import { toy } from './goods.mjs'

/** The picture that a seller shows to be paid outside the app. This one pays nobody: it says that it is a sample. */
export const payeeCode = (colour) => (w, h) => {
  const { data, size } = encode('示例收款码，不会付款', { ecc: 'H', border: 0 })
  const side = w * 0.62
  const cell = side / size
  const squares = data.flatMap((row, y) => row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : ''))).join('')
  const words = (y, size, weight, text) =>
    `<text x="${w / 2}" y="${y}" text-anchor="middle" font-family="Noto Sans CJK SC" font-weight="${weight}" font-size="${size}" fill="#fff">${text}</text>`
  return `<rect width="${w}" height="${h}" fill="${colour}"/><circle cx="${w * 0.9}" cy="${h * 0.08}" r="90" fill="#fff" opacity=".1"/><circle cx="${w * 0.08}" cy="${h * 0.95}" r="120" fill="#fff" opacity=".1"/>
    ${words(78, 34, 900, '扫一扫，向我付款')}<rect x="${w * 0.13}" y="${h * 0.19}" width="${w * 0.74}" height="${w * 0.74}" rx="28" fill="#fff"/>
    <path transform="translate(${w * 0.19} ${h * 0.19 + w * 0.06}) scale(${cell})" d="${squares}" fill="#1d2030"/>
    <rect x="${w / 2 - 36}" y="${h * 0.19 + w * 0.37 - 36}" width="72" height="72" rx="18" fill="#fff"/>${place(w / 2, h * 0.19 + w * 0.37 + 2, 0.42, toy())}${words(h - 62, 24, 700, '示例收款码')}`
}
