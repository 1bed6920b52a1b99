import { selectPersonalStoreById, type PersonalStore } from '@/api/personalStore'
import { deletePersonalStoreCollect, insertPersonalStoreCollect } from '@/api/personalStoreCollect'
import { selectPersonalStoreGoodsMaster } from '@/api/personalStoreGoodsMaster'
import { selectPersonalStoreGoodsSpec } from '@/api/personalStoreGoodsSpec'
import { selectForStorePersonalStoreGoodsType } from '@/api/personalStoreGoodsType'
import type { FrontSettings, FrontShelf } from '@/commerce/front/frontSettings'
import { hasSpecifications } from '@/commerce/goods/figures'
import { memberRole, shopKind, storeState } from '@/utils/codes'
import { picturesOf } from '@/utils/picturesOf'
import { storePopupCounter } from './storePopupCounter'

const shelf: FrontShelf = {
  categories: (storeId) => selectForStorePersonalStoreGoodsType(storeId, { page: 1, size: 100, required: 1 }),
  goods: ({ shopId: storeId, ...query }) => selectPersonalStoreGoodsMaster({ storeId, ...query, status: 1 }),
  specifications: (masterId) => selectPersonalStoreGoodsSpec({ page: 1, size: 9999, masterId }),
  canAdd: (goods) => !goods.freeze && (hasSpecifications(goods) || Number(goods.residue) > 0),
  rules: {
    // A start without a limit says nothing.
    isLimited: ({ limitQuantity }) => Number(limitQuantity) > 0,
    barsFrozen: true,
    noQuantity: '请输入正确的购买数量',
  },
}

/** Why nobody can look around in a store. */
function closedWords({ systemDisable, status }: PersonalStore) {
  if (systemDisable === 1) return '当前店铺封禁中'
  return {
    [storeState.draft]: '当前店铺待发布',
    [storeState.takenDown]: '当前店铺暂停营业',
    [storeState.ended]: '当前店铺已结束营业',
  }[status]
}

export const storeFront: FrontSettings<PersonalStore> = {
  originType: shopKind.store,
  load: selectPersonalStoreById,
  missing: '店铺不存在',
  facts: (store) => ({
    ownerId: store.ownerId,
    ownerName: store.ownerName,
    ownerPicture: store.ownerProfile,
    isFollowed: store.isAttention,
    isKept: store.isCollected,
    isOwn: store.role === memberRole.owner,
    title: store.name,
    pictures: picturesOf(store.fileDto),
    tags: store.tagDto ?? [],
    closedWords: closedWords(store),
    mayOpen: store.status === storeState.draft || store.status === storeState.takenDown,
  }),
  followFlag: 'isAttention',
  keepFlag: 'isCollected',
  keepLabel: '收藏',
  keep: insertPersonalStoreCollect,
  drop: deletePersonalStoreCollect,
  cards: 'group',
  tabBelow: '/pages/group/index',
  shelf,
  popups: storePopupCounter,
}
