import type { BoothGoods } from '@/api/boothGoodsMaster'
import { wideStockRange } from '@/commerce/goods/figures'
import type { GoodsFigures } from '@/commerce/goods/goodsCard'
import { stallFigures } from './goods'

export const editorFigures: GoodsFigures = { ...stallFigures, stockRange: wideStockRange }

export const isGift = ({ gift }: BoothGoods) => gift === 1

/** What is given away has no price and no conditions. */
export const giftFields: Partial<BoothGoods> = { price: '', initialQuantity: '', limitQuantity: '', freeze: 0 }

/** Why a goods can't be saved yet. */
export function goodsMistake({ initialQuantity, limitQuantity, filePath, name }: BoothGoods, isToSell: boolean) {
  if (Boolean(Number(initialQuantity)) !== Boolean(Number(limitQuantity))) return '起购限购必须同时存在'
  if (filePath && name) return ''
  return isToSell ? '请填写图片制品名称' : '请填写图片和制品名称'
}
