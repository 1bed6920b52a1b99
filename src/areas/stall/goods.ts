import {
  addDownBoothGoodsMaster,
  addUpBoothGoodsMaster,
  copyBoothGoodsMaster,
  deleteBoothGoodsMaster,
  getOneBoothGoodsMaster,
  moveBoothGoodsMaster,
  perAddBoothGoodsMaster,
  selectBoothGoodsMaster,
  updateBoothGoodsMaster,
  type BoothGoods,
} from '@/api/boothGoodsMaster'
import { usualWords, type GoodsCardSettings, type GoodsFigures } from '@/commerce/goods/goodsCard'
import { priceRange, stockRange } from '@/commerce/goods/figures'
import type { GoodsShelfSettings } from '@/commerce/goods/goodsShelfSettings'
import { selectCategories } from './categories'

export const stallGoodsShelf: GoodsShelfSettings<BoothGoods> = {
  pageSize: 10,
  categories: selectCategories,
  select: ({ shopId: boothId, ...query }) => selectBoothGoodsMaster({ boothId, ...query }),
  create: (boothId, typeId) => perAddBoothGoodsMaster({ boothId, typeId }),
  read: getOneBoothGoodsMaster,
  update: updateBoothGoodsMaster,
  copy: copyBoothGoodsMaster,
  remove: deleteBoothGoodsMaster,
  putOnSale: addUpBoothGoodsMaster,
  takeOffSale: addDownBoothGoodsMaster,
  move: moveBoothGoodsMaster,
  texts: {
    remove: '是否确认删除此制品',
    takeOffSale: '是否确认下架此制品',
    putOnSale: '是否确认上架此制品',
    noName: '请输入商品名称',
    noPicture: '请上传商品主图',
    stillOnSale: '需要下架制品后才可以进行操作',
    isShelving: '请等待上一个操作完成',
  },
}

/** Nothing limits a price or a stock; what is sold out is no mistake, but nobody types it. */
export const stallFigures: GoodsFigures = {
  price: { decimals: 2, keepsFormer: true },
  stock: { decimals: 0, min: 1, emptyAs: 1 },
  priceRange,
  stockRange,
}

export const stallCard: GoodsCardSettings = {
  title: '制品',
  namePlaceholder: '请输入制品名',
  figures: stallFigures,
  words: usualWords,
  refusal: (action) => (action === '编辑' || action === '上架' ? `违规商品无法再次${action}` : `违规商品无法${action}`),
  keepsPictureOpen: true,
  pricesGifts: true,
}
