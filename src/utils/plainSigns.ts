/** Chinese and Japanese keyboards also write signs as wide as their characters: "１２．５". */
export const plainSigns = (typed: string) =>
  typed.replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))

export const plainDigits = (typed: string) => plainSigns(typed).replace(/\D/g, '')

/**
 * The digits and points of a typed number. In many languages a phone's number keys have only the comma: it is a point, but
 * before three digits or more it parts thousands, as no price has so fine a fraction. Until these have come a comma is
 * left: a field that is cleaned at each key would make "1,250" 1.25. Behind a mere 0 nothing can be parted.
 */
export function plainNumber(typed: string) {
  const signs = plainSigns(typed)
    .replace(/[。｡]/g, '.')
    .replace(/[^\d.,]/g, '')
  const text = signs.replace(/,(?=\d{3}|.*\.\d)/g, (comma, at: number) =>
    /[1-9]/.test(signs.slice(0, at)) ? '' : comma,
  )
  return /^0*[1-9]\d*,\d*$/.test(text) ? text : text.replace(/,/g, '.')
}
