import type { GrouponGoods } from '@/api/grouponGoodsMaster'
import { hasSpecifications, usualFigures, wideStockRange } from '@/commerce/goods/figures'
import type { GoodsFigures } from '@/commerce/goods/goodsCard'
import { maxPrice, maxStock, maxWeight } from '@/utils/validate'

export const editorFigures: GoodsFigures = { ...usualFigures, stockRange: wideStockRange }

export const isGift = ({ gift }: GrouponGoods) => gift === 1

/** What is given away has no price and no conditions. */
export const giftFields: Partial<GrouponGoods> = {
  price: '',
  initialQuantity: '',
  limitQuantity: '',
  bundlingGoods: [],
  required: 0,
  freeShip: 0,
  freeze: 0,
}

/** Why a goods can't be saved yet. */
export function goodsMistake(goods: GrouponGoods) {
  if (!hasSpecifications(goods)) {
    if (Number(goods.weight) > maxWeight) return `克重不能超过${maxWeight}`
    if (!isGift(goods) && Number(goods.price) > maxPrice) return `价格不能超过${maxPrice}`
    if (Number(goods.residue) > maxStock) return `库存不能超过${maxStock}`
  }
  if (Boolean(Number(goods.initialQuantity)) !== Boolean(Number(goods.limitQuantity))) return '起购限购必须同时存在'
  return goods.filePath && goods.name ? '' : '请填写图片和商品名称'
}
