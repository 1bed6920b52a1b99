import type { Payee } from '@/api/payee'
import { collection } from '@/utils/codes'

/** Who collects; missing until the seller has chosen. An empty text is no choice either. */
export const payeeOf = ({ paymentType, payTypeOne, payTypeTwo }: Payee): Payee => ({
  paymentType: typeof paymentType === 'number' ? paymentType : undefined,
  payTypeOne,
  payTypeTwo,
})

/** As a seller's settings say it. */
export function payeeText({ paymentType }: Payee, own = '团长个人收款') {
  if (paymentType === collection.platform) return '平台收款'
  return paymentType === collection.ownCodes ? own : '未设置'
}

/** What was confirmed in the popup. */
export const chosenPayee = ({ method, images }: { method: number; images: string[] }): Payee => ({
  paymentType: method,
  payTypeOne: images[0] ?? null,
  payTypeTwo: images[1] ?? null,
})

export const codePictures = ({ payTypeOne, payTypeTwo }: Payee) =>
  [payTypeOne, payTypeTwo].flatMap((code) => code || [])

/** Where the platform collects, the seller's own codes are nobody's business. */
export const withNeededCodes = <Record extends Payee>(record: Record): Record =>
  record.paymentType === collection.platform ? { ...record, payTypeOne: null, payTypeTwo: null } : record

/** Why nobody could pay yet. */
export function payeeMistake(payee: Payee) {
  const { paymentType } = payee
  if (paymentType !== collection.ownCodes && paymentType !== collection.platform) return '请选择收款方式'
  return paymentType === collection.ownCodes && !codePictures(payee).length ? '请至少上传一张收款码' : ''
}
