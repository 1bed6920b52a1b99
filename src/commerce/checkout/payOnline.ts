import { launchPayment, type PaymentData, type PayType } from '@/utils/payment'

/** Lets the user pay, and answers whether they did. */
export const payOnline = (data: PaymentData | null, by: PayType) =>
  new Promise<boolean>((resolve) =>
    launchPayment(data, by, {
      success: () => resolve(true),
      fail(error) {
        console.warn('Not paid', error.errMsg)
        resolve(false)
      },
    }),
  )
