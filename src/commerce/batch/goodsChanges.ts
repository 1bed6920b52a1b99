import type { GoodsBatch } from '@/api/goods'
import { getCodeLabel } from '@/utils/codeTable'
import { figureFields, figures, figureSentence, type FigureChanges, type FigureKey } from './figureChanges'

/** All that a batch can change; each kind of shop offers some of it. */
export interface GoodsChanges extends FigureChanges {
  name?: { value: string }
  limit?: { min: string; max: string }
  status?: { value: number }
  freeze?: { value: number }
}
export type GoodsChangeKey = keyof GoodsChanges

const titles = {
  price: figures.price.title,
  total: figures.total.title,
  weight: figures.weight.title,
  limit: '修改限购',
  status: '状态设置',
  freeze: '冻结设置',
} satisfies Partial<Record<GoodsChangeKey, string>>

/** What a kind of shop calls what it changes. */
export interface BatchTexts {
  /** "加商品名", the words in front of its goods' names: of the row, */
  row: string
  /** of the popup, */
  title: string
  placeholder: string
  /** Said when they are blank. Without it they may be. */
  missing?: string
  /** "余量", for what others call the stock. */
  stock?: string
}

export const usualTexts: BatchTexts = {
  row: '加商品名',
  title: '修改商品名',
  placeholder: '批量在商品名前面添加文字',
}

/** What a batch may change in one kind of shop, and how. */
export interface BatchRules {
  offered: readonly GoodsChangeKey[]
  texts?: BatchTexts
  /** The most letters that can be put in front of names. */
  nameLength?: number
  /** Here only the server says what is too much. */
  unlimited?: boolean
  /** As in `LimitPopup`. */
  mostAlone?: boolean
  /** A choice that was left without confirming it is forgotten, and "all" isn't ticked before there is anything. */
  reopensAsSet?: boolean
}

function sentenceOf(changes: GoodsChanges, key: GoodsChangeKey) {
  if (!changes[key]) return undefined
  if (key === 'name') return changes.name!.value
  if (key === 'limit') return `起购：${changes.limit!.min} 限购：${changes.limit!.max}`
  if (key === 'status') return getCodeLabel('GroupCommodityGoodsStatus', changes.status!.value)
  if (key === 'freeze') return getCodeLabel('CommodityIsFrozen', changes.freeze!.value)
  return figureSentence(key as FigureKey, changes[key as FigureKey]!)
}

export const changeRows = (offered: readonly GoodsChangeKey[], changes: GoodsChanges, texts: BatchTexts) =>
  offered.map((key) => ({
    key,
    title: key === 'name' ? texts.row : key === 'total' && texts.stock ? `修改${texts.stock}` : titles[key],
    chosen: sentenceOf(changes, key),
  }))

/** The fields of a batch call; what wasn't chosen is left out. */
export const goodsFields = ({ name, limit, status, freeze, ...rest }: GoodsChanges): Partial<GoodsBatch> => ({
  ...figureFields(rest),
  ...(name && { name: name.value }),
  ...(limit && { initialQuantity: limit.min, limitQuantity: limit.max }),
  ...(status && { goodsStatus: status.value }),
  ...(freeze && { freeze: freeze.value }),
})
