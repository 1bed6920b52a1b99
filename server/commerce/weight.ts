/** Weights are kept in whole tenths of a gram, as money is in whole fen. */
export type Decigrams = number

/** What pages show, and what is paid by. */
export function grams(weight: Decigrams): number
export function grams(weight: Decigrams | undefined): number | undefined
export function grams(weight: Decigrams | undefined) {
  return weight === undefined ? undefined : weight / 10
}
