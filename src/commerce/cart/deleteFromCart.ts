import { isOutage, toastTimeout } from '@/api/reasonText'
import { deleteShoppingCart } from '@/api/shoppingCart'

/** Answers whether it has been done. Without an answer it may have been all the same: then the cart is read again. */
export async function deleteFromCart(
  what: Parameters<typeof deleteShoppingCart>[0],
  readAgain: () => Promise<unknown>,
) {
  try {
    await deleteShoppingCart(what)
    return true
  } catch (reason) {
    toastTimeout(reason)
    if (isOutage(reason)) await readAgain()
    return false
  }
}
