/**
 * Money is whole fen inside the app: 19.9 * 100 is 1989.9999999999998, and a sum of such prices is wrong by a fen
 * sooner or later. It is rounded once, where it is read, and becomes yuan again where it is shown or sent.
 */
export type Fen = number

/** The fen of an amount in yuan, as a number or a text; nothing readable counts 0. */
export const toFen = (yuan: string | number | null | undefined): Fen => Math.round(Number(yuan) * 100) || 0

/** "24.30". */
export const yuanText = (fen: Fen) => (fen / 100).toFixed(2)

/** "24.3", "24": as short as the amount allows. */
export const plainYuan = (fen: Fen) => String(fen / 100)

export const sumOf = <Item>(items: readonly Item[] | null | undefined, fenOf: (item: Item) => Fen): Fen =>
  (items ?? []).reduce((sum, item) => sum + fenOf(item), 0)

/** What is still to be paid: a coupon worth more than the goods gives nothing back. */
export const dueOf = (total: Fen, covered: Fen): Fen => Math.max(0, total - covered)
