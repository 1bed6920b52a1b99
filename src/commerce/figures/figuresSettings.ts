import type { ApiResponse } from '@/api/request'
import type { Id } from '@/utils/sameId'

interface Figure {
  /** Where it stands in the answer. */
  field: string
  label: string
  /** What wants to be looked after stands out. */
  tint?: 'pink' | 'amber' | 'mint'
}

export interface FiguresGroup {
  title: string
  figures: readonly Figure[]
  /** What they leave out. */
  note?: string
  /** Where they are looked after. */
  link?: { text: string; go: () => unknown }
  load: (shopId: Id) => Promise<ApiResponse<object | null>>
}

/** The figures of one kind of shop. */
export interface FiguresSettings {
  /** Who has paid, the yuan, and the orders: how this kind calls them. */
  paid: readonly [people: string, money: string, orders: string]
  loadPaid: (shopId: Id) => Promise<ApiResponse<object | null>>
  groups: readonly FiguresGroup[]
}

export const goodsFigures: readonly Figure[] = [
  { field: 'soldOutNum', label: '售罄商品', tint: 'pink' },
  { field: 'upNum', label: '已上架' },
  { field: 'waitUpNum', label: '待上架', tint: 'amber' },
  { field: 'total', label: '总库存' },
  { field: 'soldNum', label: '已售出' },
  { field: 'remainNum', label: '剩余库存' },
]
