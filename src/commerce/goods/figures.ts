import type { Goods } from '@/api/goods'
import { yuanText, toFen } from '@/utils/money'
import type { NumberRule } from '@/utils/numberRule'
import { formatCountShort, maxPrice, maxStock } from '@/utils/validate'

type Figure = number | string | null | undefined

/** Servers answer the flag as true, 1 or a text. */
export const hasSpecifications = ({ isSpec }: Pick<Goods, 'isSpec'>) =>
  isSpec === true || String(isSpec) === 'true' || Number(isSpec) === 1

/** "18.50"; nothing for a price that has not been named yet. */
export const priceText = (price: Figure) =>
  price === null || price === undefined || price === '' ? '' : yuanText(toFen(price))

export const priceRange = ({ minPrice, maxPrice: most }: Goods) =>
  `${yuanText(toFen(minPrice))} ~ ${yuanText(toFen(most))}`
export const stockRange = ({ minTotal, maxTotal }: Goods) =>
  `${formatCountShort(minTotal)}~${formatCountShort(maxTotal)}`

export const hasLimits = ({ initialQuantity, limitQuantity }: Goods) =>
  Boolean(Number(initialQuantity) && Number(limitQuantity))
export const limitsText = ({ initialQuantity, limitQuantity }: Goods) =>
  `购买限制:起购${initialQuantity}限购${limitQuantity}`

export const priceRule: NumberRule = { decimals: 2, max: maxPrice, maxLength: 8, emptyAs: '0.00' }
export const stockRule: NumberRule = { decimals: 0, max: maxStock, maxLength: 5, emptyAs: 0 }
