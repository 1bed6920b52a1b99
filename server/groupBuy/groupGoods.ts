import { table } from '../core/table'

/** A thing that a group-buy sells, as far as a spreadsheet can describe it. */
export interface GroupGoodsRow {
  id: number
  grouponId: number
  name: string
  /** Yuan, pieces and grams. */
  price: number
  residue: number
  total: number
  weight?: number
  initialQuantity?: number
  limitQuantity?: number
  /** 1 on sale, 2 off sale. */
  status: number
}

export const groupGoods = table<GroupGoodsRow>('groupGoods')
