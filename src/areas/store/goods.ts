import {
  addDownPersonalStoreGoodsMaster,
  addUpPersonalStoreGoodsMaster,
  copyPersonalStoreGoodsMaster,
  deletePersonalStoreGoodsMaster,
  movePersonalStoreGoodsMaster,
  perAddPersonalStoreGoodsMaster,
  selectPersonalStoreGoodsMaster,
  selectPersonalStoreGoodsMasterById,
  updatePersonalStoreGoodsMaster,
  type PersonalStoreGoods,
} from '@/api/personalStoreGoodsMaster'
import { selectForStorePersonalStoreGoodsType } from '@/api/personalStoreGoodsType'
import { usualFigures } from '@/commerce/goods/figures'
import type { GoodsCardSettings } from '@/commerce/goods/goodsCard'
import type { GoodsShelfSettings } from '@/commerce/goods/goodsShelfSettings'

export const storeGoodsShelf: GoodsShelfSettings<PersonalStoreGoods> = {
  pageSize: 1000,
  shortBelow: 10,
  categories: selectForStorePersonalStoreGoodsType,
  select: ({ shopId: storeId, ...query }) => selectPersonalStoreGoodsMaster({ storeId, ...query }),
  create: (storeId, typeId) => perAddPersonalStoreGoodsMaster({ storeId, typeId }),
  read: selectPersonalStoreGoodsMasterById,
  update: updatePersonalStoreGoodsMaster,
  copy: copyPersonalStoreGoodsMaster,
  remove: deletePersonalStoreGoodsMaster,
  putOnSale: addUpPersonalStoreGoodsMaster,
  takeOffSale: addDownPersonalStoreGoodsMaster,
  move: movePersonalStoreGoodsMaster,
  texts: {
    added: '添加成功',
    remove: '确定要删除该商品吗？',
    takeOffSale: '确定要下架该商品吗？',
    putOnSale: '确定要上架该商品吗？',
    noName: '请输入商品名称',
    noPicture: '请上传商品主图',
    stillOnSale: '需要下架商品后才可以进行操作',
    isShelving: '当前存在正在操作的商品，请勿重复操作',
  },
}

export const storeCard: GoodsCardSettings = {
  title: '商品',
  namePlaceholder: '请输入商品名',
  longestName: 25,
  figures: usualFigures,
  words: { price: '价格：', priceUnit: '元', stock: '库存：', stockUnit: '个', noStock: '0' },
  refusal: (action) => (action === '上架' ? '' : '违规商品无法进行操作'),
  locksOnSale: true,
}

const counted = (figure: unknown) => Math.max(0, Number(figure) || 0)

/** Pieces in all, sold and left. A newly typed stock leaves what was sold alone. */
export function piecesOf({ total, residue, stockAsRead = Number(residue) }: PersonalStoreGoods) {
  const left = counted(residue)
  const sold = Math.max(0, counted(total) - counted(stockAsRead))
  return { total: left + sold, sold, left }
}

/** "起购3  限购5"; each stands alone. */
export const limitsOf = ({ initialQuantity, limitQuantity }: PersonalStoreGoods) =>
  [Number(initialQuantity) && `起购${initialQuantity}`, Number(limitQuantity) && `限购${limitQuantity}`]
    .filter(Boolean)
    .join('  ')
