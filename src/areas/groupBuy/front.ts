import { getOneGroupon, type Groupon } from '@/api/groupon'
import { deleteGrouponCollect, insertGrouponCollect } from '@/api/grouponCollect'
import { selectGrouponGoodsMaster } from '@/api/grouponGoodsMaster'
import { selectGrouponGoodsSpec } from '@/api/grouponGoodsSpec'
import { selectGrouponGoodsType } from '@/api/grouponGoodsType'
import type { FrontSettings, FrontShelf } from '@/commerce/front/frontSettings'
import { hasSpecifications } from '@/commerce/goods/figures'
import { groupBuyState, memberRole, shopKind } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { picturesOf } from '@/utils/picturesOf'
import { detailPopups } from './detailPopups'

const shelf: FrontShelf = {
  categories: (grouponId) => selectGrouponGoodsType({ grouponId, page: 1, size: 100, required: 1 }),
  goods: ({ shopId: grouponId, ...query }) =>
    selectGrouponGoodsMaster({ grouponId, ...query, status: 1, gift: 0, systemDisable: 0 }),
  specifications: (masterId) => selectGrouponGoodsSpec({ page: 1, size: 9999, masterId }),
  required: (grouponId) =>
    selectGrouponGoodsMaster({ grouponId, required: 1, page: 1, status: 1, size: 9999, systemDisable: 0 }),
  canAdd: (goods) => hasSpecifications(goods) || Number(goods.residue) > 0,
  rules: {
    // A start without a limit says nothing.
    isLimited: ({ limitQuantity }) => Number(limitQuantity) > 0,
    noQuantity: '请输入正确的购买数量',
  },
}

export const groupBuyFront: FrontSettings<Groupon> = {
  originType: shopKind.groupBuy,
  load: getOneGroupon,
  missing: '拼团不存在',
  facts: (groupBuy) => ({
    ownerId: groupBuy.ownerId,
    ownerName: groupBuy.ownerName,
    ownerPicture: groupBuy.profilePictureUrl,
    isFollowed: groupBuy.isAttention,
    isKept: groupBuy.isCollect,
    isOwn: groupBuy.role === memberRole.owner,
    title: groupBuy.title,
    pictures: picturesOf(groupBuy.fileDtos),
    tags: groupBuy.tagDtos ?? [],
    state: getCodeLabel('GroupStatus', groupBuy.status),
    isOpen: groupBuy.status === groupBuyState.open,
    mayOpen: groupBuy.status === groupBuyState.waiting || groupBuy.status === groupBuyState.takenDown,
  }),
  followFlag: 'isAttention',
  keepFlag: 'isCollect',
  keepLabel: '收藏',
  keep: insertGrouponCollect,
  drop: deleteGrouponCollect,
  cards: 'group',
  tabBelow: '/pages/group/index',
  shelf,
  popups: detailPopups,
}
