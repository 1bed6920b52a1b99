import { Refusal, type Db } from '../core'
import { cartLines, soldFrom } from './cart'
import type { Catalogue, GoodsRow, Shelves } from './catalogue'
import { giftFor } from './gifts'
import { costOf, type ProposedLine, type Proposal } from './proposals'
import { giveBack, takeStock } from './stock'

/** A goods of an order, or what was given along. */
export interface SoldLine extends Omit<ProposedLine, 'cartId'> {
  gift: number
}

/** Nobody pays another price than the one that they were shown. */
export function checkPrices(db: Db, catalogue: Catalogue, lines: readonly ProposedLine[]) {
  const isChanged = lines.some((line) => soldFrom(db, catalogue, line)?.stocked.price !== line.price)
  if (isChanged) throw new Refusal('商品价格已变动，请返回后重新提交')
}

/** Nobody gets less than what they were shown. */
export function checkGift(db: Db, catalogue: Catalogue, { shopId, lines, giftId }: Proposal) {
  const isGiven = giftId === undefined || giftFor(db, catalogue, shopId, costOf(lines))?.id === giftId
  if (!isGiven) throw new Refusal('赠品已变动，请返回后重新提交')
}

/** Everything has been tested: the pieces leave their stock, the lines the cart. */
export function sell(db: Db, catalogue: Catalogue, lines: readonly ProposedLine[], gift?: GoodsRow): SoldLine[] {
  const bought = lines.map(({ cartId, ...line }) => {
    db(cartLines).remove(cartId)
    return { ...line, gift: 0 }
  })
  const given = gift && {
    goodsId: gift.id,
    name: gift.name,
    specName: '',
    filePath: gift.filePath,
    price: 0,
    quantity: 1,
    gift: 1,
  }
  const sold = given ? [...bought, given] : bought
  for (const line of sold) takeStock(soldFrom(db, catalogue, line)!.stocked, line.quantity)
  return sold
}

/** For an order that came to nothing; what its seller has deleted meanwhile has no stock any more. */
export function takeBack(db: Db, shelves: Shelves, lines: readonly SoldLine[]) {
  for (const line of lines) {
    const sold = soldFrom(db, shelves, line)
    if (sold) giveBack(sold.stocked, line.quantity)
  }
}
