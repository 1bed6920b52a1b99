import { updateShoppingCart, type CartLine } from '@/api/shoppingCart'

/** A batch has one quantity: all of its lines go out with it. */
export const saveQuantity = (lines: readonly CartLine[], quantity: number) =>
  updateShoppingCart(
    lines.map((line) => ({ ...line, quantity })),
    lines[0]!.originId,
    lines[0]!.originType,
  )
