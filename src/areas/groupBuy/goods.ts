import {
  addDownGrouponGoodsMaster,
  addUpGrouponGoodsMaster,
  canAddDownGrouponGoodsMaster,
  copyGrouponGoodsMaster,
  deleteGrouponGoodsMaster,
  getOneGrouponGoodsMaster,
  moveGrouponGoodsMaster,
  perAddGrouponGoodsMaster,
  selectGrouponGoodsMaster,
  updateGrouponGoodsMaster,
  type GrouponGoods,
} from '@/api/grouponGoodsMaster'
import { usualFigures } from '@/commerce/goods/figures'
import { usualWords, type GoodsCardSettings } from '@/commerce/goods/goodsCard'
import type { GoodsShelfSettings } from '@/commerce/goods/goodsShelfSettings'
import { selectCategories } from './categories'

export const groupGoodsShelf: GoodsShelfSettings<GrouponGoods> = {
  pageSize: 1000,
  categories: selectCategories,
  select: ({ shopId: grouponId, ...query }) => selectGrouponGoodsMaster({ grouponId, ...query }),
  create: (grouponId, typeId) => perAddGrouponGoodsMaster({ grouponId, typeId }),
  read: getOneGrouponGoodsMaster,
  update: updateGrouponGoodsMaster,
  copy: copyGrouponGoodsMaster,
  remove: deleteGrouponGoodsMaster,
  putOnSale: addUpGrouponGoodsMaster,
  takeOffSale: addDownGrouponGoodsMaster,
  goesAlone: canAddDownGrouponGoodsMaster,
  move: moveGrouponGoodsMaster,
  texts: {
    added: '添加成功',
    remove: '确定要删除该商品吗？',
    takeOffSale: '确定要下架该商品吗？',
    takeBundleOffSale: '该商品存在捆绑商品,下架后捆绑商品将一并下架',
    putOnSale: '确定要上架该商品吗？',
    noName: '请输入商品名称',
    noPicture: '请上传商品主图',
    stillOnSale: '需要下架商品后才可以进行操作',
    isShelving: '当前存在正在操作的商品，请勿重复操作',
  },
}

export const groupCard: GoodsCardSettings = {
  title: '商品',
  namePlaceholder: '请输入商品名',
  longestName: 25,
  figures: usualFigures,
  words: usualWords,
  refusal: (action) => (action === '编辑' ? '违规商品无法再次编辑' : action === '上架' ? '' : '违规商品进行操作'),
}
