import type { PersonalStoreGoods } from '@/api/personalStoreGoodsMaster'
import { hasSpecifications, priceText, usualFigures } from '@/commerce/goods/figures'
import type { GoodsFigures } from '@/commerce/goods/goodsCard'

/** One figure where both ends are equal. */
const range = (least: string, most: string) => (least === most ? least : `${least}~${most}`)

export const editorFigures: GoodsFigures = {
  ...usualFigures,
  priceRange: ({ price, minPrice = price ?? 0, maxPrice = minPrice }) =>
    range(priceText(minPrice), priceText(maxPrice)),
  stockRange: ({ residue, minTotal = Number(residue), maxTotal = minTotal }) => range(`${minTotal}`, `${maxTotal}`),
}

/** What an empty field means. */
export function settleGoods(goods: PersonalStoreGoods) {
  goods.name = goods.name.trim()
  if (!hasSpecifications(goods)) goods.residue ||= 0
}

/** Why a goods can't be saved yet. */
export function goodsMistake({ filePath, name, typeId }: PersonalStoreGoods) {
  if (!filePath) return '请上传商品图片'
  if (!name) return '请输入商品名'
  return typeId ? '' : '请选择商品分类'
}
