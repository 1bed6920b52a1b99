import { shopKind } from '../../src/utils/codes'
import type { Seed } from '../core'
import { groupGoods } from '../groupBuy/goods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { storeGoods } from '../store/goods'
import { storeNamed } from '../store/stores'
import { stallGoods } from '../stall/goods'
import { stallNamed } from '../stall/stalls'
import { personNamed } from '../world/people'

/** 林小满 has something from every kind of shop in her cart; two of the shops have closed since. */
export function sampleCart({ db }: Seed) {
  const { id: userId } = personNamed(db, '林小满')
  const wanted = [
    {
      originType: shopKind.groupBuy,
      shop: groupBuyNamed(db, '星海第二弹（已截团）'),
      goods: groupGoods,
      names: '水母徽章 灯塔挂件',
    },
    { originType: shopKind.stall, shop: stallNamed(db, '机械猫零件柜'), goods: stallGoods, names: '万向支架' },
    { originType: shopKind.stall, shop: stallNamed(db, '汽水画片站'), goods: stallGoods, names: '汽水画片 夏日明信片' },
    { originType: shopKind.store, shop: storeNamed(db, '晴天文具铺'), goods: storeGoods, names: '试色本 天蓝墨水' },
  ]
  return wanted
    .flatMap(({ originType, shop, goods, names }) =>
      names.split(' ').map((name) => ({
        userId,
        originType,
        shopId: shop.id,
        quantity: 1,
        goodsId: db(goods).filter((row) => row.shopId === shop.id && row.name === name)[0]!.id,
      })),
    )
    .map((row, index) => ({ ...row, id: index + 1, batchId: index + 1 }))
}
