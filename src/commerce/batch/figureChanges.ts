import type { GoodsBatch } from '@/api/goods'
import { batchOperator } from '@/utils/codes'
import { maxPrice, maxStock, maxWeight } from '@/utils/validate'

export const figures = {
  price: { title: '修改价格', popup: '批量改价格', word: '价格', unit: '元', max: maxPrice },
  total: { title: '修改库存', popup: '批量改库存', word: '库存', unit: '件', max: maxStock },
  weight: { title: '修改克重', popup: '批量改克重', word: '克重', unit: '克', max: maxWeight },
} as const

export type FigureKey = keyof typeof figures

/** How a batch changes one figure. */
interface FigureChange {
  type: number
  value: string
}
export type FigureChanges = Partial<Record<FigureKey, FigureChange>>

const operatorWords = { [batchOperator.add]: '加', [batchOperator.subtract]: '减', [batchOperator.set]: '改为' }

/** "全部价格加 2.00元" */
export const figureSentence = (key: FigureKey, { type, value }: FigureChange) =>
  `全部${figures[key].word}${operatorWords[type as 0]} ${value}${figures[key].unit}`

/** The fields of a batch call; what wasn't chosen is left out. */
export const figureFields = ({ price, total, weight }: FigureChanges): Partial<GoodsBatch> => ({
  ...(price && { priceOperator: price.type, price: price.value }),
  ...(total && { totalOperator: total.type, residue: total.value }),
  ...(weight && { weightOperator: weight.type, weight: weight.value }),
})
