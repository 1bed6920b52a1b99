import type { GrouponGoods } from '@/api/grouponGoodsMaster'
import type { GrouponGoodsType } from '@/api/grouponGoodsType'
import type { ApiResponse } from '@/api/request'
import { usualFigures } from '@/commerce/goods/figures'
import { usualWords, type GoodsCardSettings } from '@/commerce/goods/goodsCard'
import type { GoodsShelfSettings } from '@/commerce/goods/goodsShelfSettings'
import { toast } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { groupGoodsShelf } from '../goods'
import { boxName, selectBoxes } from './boxes'
import { longestName, withoutEmoji } from './goodsName'
import { readAdjustedGoods, writeAdjustedGoods, type AdjustedGoods } from './priceRule'

/**
 * The goods of one group-buy in its boxes. Their adjustments follow from the averages as its page last read them.
 * `averagesChanged`: for a page on which prices are set while others may change an average. It is looked at before each
 * save, or what was added to the old one would become the price.
 */
export function adjustedGoodsShelf(averagesChanged?: () => void) {
  let shopId: Id
  let boxes: GrouponGoodsType[] = []
  const boxOf = ({ typeId }: GrouponGoods) => boxes.find(({ id }) => sameId(id, typeId))
  const averageOf = (goods: GrouponGoods) => boxOf(goods)?.averagePrice
  const read = (goods: GrouponGoods) => readAdjustedGoods(goods, averageOf(goods))
  const write = (goods: AdjustedGoods) => writeAdjustedGoods(goods, averageOf(goods))
  const readOne = ({ data, ...answer }: ApiResponse<GrouponGoods>) => ({ ...answer, data: read(data) })

  const { select, create, read: readGoods, update, copy, remove, putOnSale, takeOffSale, move } = groupGoodsShelf

  async function readBoxes(grouponId: Id) {
    shopId = grouponId
    const answer = await selectBoxes(grouponId)
    boxes = answer.data.map((box) => ({ ...box, name: boxName(box) }))
    return { ...answer, data: boxes }
  }

  async function readLatest(id: Id) {
    const answer = await readGoods(id)
    if (averagesChanged) {
      const before = averageOf(answer.data)
      await readBoxes(shopId)
      if (averageOf(answer.data) !== before) averagesChanged()
      // Without a box the adjustment alone would be the price.
      if (!boxOf(answer.data)) throw new Error('分盒已被删除')
    }
    return readOne(answer)
  }

  return {
    pageSize: 1000,
    categories: readBoxes,
    async select(query) {
      const { data, ...answer } = await select(query)
      return { ...answer, data: (data ?? []).map(read) }
    },
    create: (grouponId, typeId) => create(grouponId, typeId).then(readOne),
    read: readLatest,
    update: (goods) => update(write(goods)),
    copy: (id) => copy(id).then(readOne),
    remove,
    putOnSale,
    takeOffSale,
    move: (goods, direction) => move(write(goods), direction),
    texts: {
      added: '添加成功',
      copied: '复制成功',
      toBottom: '置底成功',
      remove: ({ name }) => ({
        title: '删除商品',
        text: `确定删除“${name || '未命名商品'}”吗？`,
        confirmText: '删除',
      }),
      removed: '删除成功',
      takeOffSale: '确定要下架该商品吗？',
      putOnSale: '确定要上架该商品吗？',
      shelved: { 1: '上架成功', 2: '下架成功' },
      noName: '请输入商品名称',
      noPicture: '请上传商品主图',
      isShelving: '商品正在处理中，请勿重复操作',
    },
  } satisfies GoodsShelfSettings<AdjustedGoods>
}

export const adjustedCard: GoodsCardSettings = {
  title: '商品',
  namePlaceholder: '请输入商品名',
  longestName,
  cleanName(typed) {
    const name = withoutEmoji(typed)
    if (name !== typed) toast('商品名不支持表情')
    return name
  },
  figures: usualFigures,
  words: usualWords,
  refusal: () => '',
  staysOpen: true,
  removesOnSale: true,
}
