/** How a group-buy, a stall or a store is paid; empty until its owner has chosen. */
export interface Payee {
  /** A value of `collection`. */
  paymentType?: number | null
  /** Pictures of the owner's own codes; none when the platform collects. */
  payTypeOne?: string | null
  payTypeTwo?: string | null
}

/** A picture as records bring it; forms send its address alone. */
export interface Picture {
  filePath: string
}
