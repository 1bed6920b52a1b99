import type { GoodsSpecification } from '@/api/goods'
import { maxPrice, maxStock, maxWeight } from '@/utils/validate'
import type { NumberRule } from '@/utils/numberRule'
import { usualFigures } from '../goods/figures'

const said = (name: string, max: number) => ({
  tooSmall: `${name}不能小于0`,
  tooLarge: `${name}不能超过${max}`,
  emptyAs: 0,
})

/** What sellers may type; a kind of shop that doesn't weigh has no rule for it. */
export interface SpecificationRules {
  price: NumberRule
  residue: NumberRule
  weight?: NumberRule
}

/** As group-buys have them. */
export const specificationRules: SpecificationRules = {
  weight: { decimals: 1, max: maxWeight, maxLength: 5, ...said('克重', maxWeight) },
  price: { ...usualFigures.price, tooLarge: `价格不能超过${maxPrice}` },
  residue: { decimals: 0, max: maxStock, maxLength: 5, ...said('库存', maxStock) },
}

/** A specification of any kind of shop. */
export interface SellableSpecification extends GoodsSpecification {
  /** Grams; not every shop weighs. */
  weight?: number | string | null
}
