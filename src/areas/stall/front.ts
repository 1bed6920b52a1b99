import { collectBooth, dropCollectedBooth, getOneBooth, type Booth } from '@/api/booth'
import { selectBoothGoodsMaster } from '@/api/boothGoodsMaster'
import { selectBoothGoodsSpec } from '@/api/boothGoodsSpec'
import { selectBoothGoodsType } from '@/api/boothGoodsType'
import type { FrontSettings, FrontShelf } from '@/commerce/front/frontSettings'
import { countPopups } from '@/commerce/front/openPopups'
import { hasLimits, hasSpecifications } from '@/commerce/goods/figures'
import { memberRole, shopKind, stallState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { picturesOf } from '@/utils/picturesOf'

const shelf: FrontShelf = {
  categories: (boothId) => selectBoothGoodsType({ boothId, page: 1, size: 100 }),
  goods: ({ shopId: boothId, ...query }) =>
    selectBoothGoodsMaster({ boothId, ...query, gift: 0, status: 1, systemDisable: 0 }),
  specifications: (masterId) => selectBoothGoodsSpec({ page: 1, size: 9999, masterId }),
  canAdd: (goods) => !goods.freeze && Number(hasSpecifications(goods) ? goods.maxTotal : goods.residue) > 0,
  rules: { isLimited: hasLimits, ignoresCart: true, noQuantity: '购买数量不能小于等于0' },
  startsOver: true,
}

export const stallFront: FrontSettings<Booth> = {
  originType: shopKind.stall,
  load: getOneBooth,
  missing: '摊位不存在',
  facts: (stall) => ({
    ownerId: stall.ownerId,
    ownerName: stall.ownerName,
    ownerPicture: stall.ownerProfile,
    isFollowed: stall.isAttentionBoothOwner,
    isKept: stall.isAttentionBooth,
    isOwn: stall.role === memberRole.owner,
    title: stall.title,
    pictures: picturesOf(stall.fileDto),
    tags: stall.tagDtos ?? [],
    state: getCodeLabel('StallStatus', stall.status),
    isOpen: stall.status === stallState.open,
    mayOpen: stall.status === stallState.waiting || stall.status === stallState.closed,
  }),
  followFlag: 'isAttentionBoothOwner',
  keepFlag: 'isAttentionBooth',
  keepLabel: '收藏摊位',
  keep: collectBooth,
  drop: dropCollectedBooth,
  cards: 'stall',
  tabBelow: '/pages/home/index',
  shelf,
  popups: countPopups(),
  keepsLines: true,
}
