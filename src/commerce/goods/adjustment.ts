/** What goods of a box cost more or less than their average. Servers send figures as numbers or texts. */

/** In yuan and fen; what is no number counts 0. */
export const rounded = (value: unknown) => {
  const amount = Number(value)
  return Number.isFinite(amount) ? Number(amount.toFixed(2)) || 0 : 0
}

/** "12.5", "3". */
export const trimAmount = (value: unknown) => String(rounded(value))

/** "+2", "-2", "0". */
export const signedAmount = (value: number) => (value > 0 ? `+${trimAmount(value)}` : trimAmount(value))

export const adjustmentOf = (price: unknown, average: unknown) => rounded(rounded(price) - rounded(average))

export const adjustmentColor = (value: number, [more, less] = ['#f54945', '#619bf2']) =>
  value > 0 ? more : value < 0 ? less : '#999999'
