import type { Goods } from '@/api/goods'
import { yuanText, toFen } from '@/utils/money'
import { formatCountShort, maxPrice, maxStock } from '@/utils/validate'
import type { GoodsFigures } from './goodsCard'

type Figure = number | string | null | undefined

/** Servers answer the flag as true, 1 or the text "true". */
export const hasSpecifications = ({ isSpec }: Pick<Goods, 'isSpec'>) => ['true', '1'].includes(String(isSpec))

/** "18.50"; nothing for a price that has not been named yet. */
export const priceText = (price: Figure) =>
  price === null || price === undefined || price === '' ? '' : yuanText(toFen(price))

/** Nothing is sold before its seller has named a price, be it 0. Gifts need none, specifications have each their own. */
export const lacksPrice = (goods: Goods) => !goods.gift && !hasSpecifications(goods) && !priceText(goods.price)
export const noPrice = '请填写价格'

export const priceRange = ({ minPrice, maxPrice: most }: Goods) =>
  `${yuanText(toFen(minPrice))} ~ ${yuanText(toFen(most))}`

export const stockRange = ({ minTotal, maxTotal }: Goods) => `${minTotal ?? 0}~${maxTotal ?? 0}`

/** In editors, where there is room for the exact figures. */
export const wideStockRange = ({ minTotal, maxTotal }: Goods) => `${minTotal ?? 0} ~ ${maxTotal ?? 0}`

export const hasLimits = ({ initialQuantity, limitQuantity }: Goods) =>
  Boolean(Number(initialQuantity) && Number(limitQuantity))
export const limitsText = ({ initialQuantity, limitQuantity }: Goods) =>
  `购买限制:起购${initialQuantity}限购${limitQuantity}`

/** As group-buys and stores have them. */
export const usualFigures: GoodsFigures = {
  price: { decimals: 2, max: maxPrice, maxLength: 8, keepsFormer: true },
  stock: { decimals: 0, max: maxStock, maxLength: 5, emptyAs: 0 },
  priceRange,
  stockRange: ({ minTotal, maxTotal }) => `${formatCountShort(minTotal)}~${formatCountShort(maxTotal)}`,
}
