/** A word that sellers put on an order. */
export interface OrderMark {
  /** 0 its buyer reads it too, 1 only who runs the shop. */
  type: number
  content: string
}
