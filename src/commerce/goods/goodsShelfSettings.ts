import type { Goods, GoodsCategory } from '@/api/goods'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import type { DialogOptions } from '@/platform/messages'
import type { GoodsMove } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

export interface ShelfGoods extends Goods {
  /** Sold only together with this one; shops without bundles have none. */
  bundlingGoods?: this[] | null
}

/** What one kind of shop does with its goods, and how it says so. */
export interface GoodsShelfSettings<Row extends ShelfGoods> {
  pageSize: number
  /** As in `usePagedList`. */
  shortBelow?: number
  categories: (shopId: Id) => Promise<ApiResponse<GoodsCategory[]>>
  select: (query: PageQuery & { shopId: Id; typeId: Id; status: number }) => Promise<ApiResponse<Row[]>>
  create: (shopId: Id, typeId: Id) => Promise<ApiResponse<Row>>
  read: (id: Id) => Promise<ApiResponse<Row>>
  update: (goods: Row) => Promise<ApiResponse>
  copy: (id: Id) => Promise<ApiResponse<Row>>
  remove: (id: Id) => Promise<ApiResponse>
  putOnSale: (id: Id) => Promise<ApiResponse>
  takeOffSale: (id: Id) => Promise<ApiResponse>
  /** Whether it goes off sale alone; asked where goods sell in bundles. */
  goesAlone?: (id: Id) => Promise<ApiResponse<boolean>>
  move: (goods: Row, direction: GoodsMove) => Promise<ApiResponse>
  texts: {
    /** Where the new card alone doesn't say enough. */
    added?: string
    /** The copy stands at the end, mostly out of sight. */
    copied?: string
    toBottom?: string
    remove: string | ((goods: Row) => DialogOptions)
    removed?: string
    takeOffSale: string
    takeBundleOffSale?: string
    putOnSale: string
    /** By the side that the goods is on by now. */
    shelved?: Record<1 | 2, string>
    noName: string
    noPicture: string
    /** To who would delete what is on sale; without it the server is asked. */
    stillOnSale?: string
    /** To who shelves a second goods before the first is done. */
    isShelving: string
  }
}
