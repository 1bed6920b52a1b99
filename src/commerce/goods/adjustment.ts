/** What goods of a box cost more or less than their average. Servers send figures as numbers or texts. */

const finite = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0)
const rounded = (value: number) => Math.round(value * 100) / 100

/** "12.5", "3". */
export const shortAmount = (value: unknown) => String(rounded(finite(value)))

/** "+2", "-2", "0". */
export const signedAmount = (value: number) => (value > 0 ? `+${shortAmount(value)}` : shortAmount(value))

export const adjustmentOf = (price: unknown, average: unknown) => rounded(finite(price) - finite(average))

export const adjustmentColor = (value: number) => (value > 0 ? '#f54945' : value < 0 ? '#619bf2' : '#999999')
