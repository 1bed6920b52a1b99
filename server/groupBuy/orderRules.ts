import { groupBuyState, memberRole, shelf } from '../../src/utils/codes'
import { getCodeLabel } from '../../src/utils/codeTable'
import { goodsOf, specificationsOf, type GoodsRow } from '../commerce/catalogue'
import { checkLines, piecesOf } from '../commerce/lineRules'
import type { ProposedLine } from '../commerce/proposals'
import { Refusal, type Db, type Town } from '../core'
import type { Person } from '../world/people'
import { groupCatalogue } from './catalogue'
import type { GroupBuyRow } from './groupBuys'
import { groupHelpers, roleIn } from './staff'
import { groupOrders, isLive, linesOf } from './orders'
import { settleGroupBuy } from './settleGroupBuy'

const minute = 60_000

/** Whom `preemptionType` lets in first: 1 the leader, 2 the admins too, 3 also some members. */
function comesFirst(db: Db, groupBuy: GroupBuyRow, user: Person) {
  const { role } = roleIn(db, groupBuy, user)
  if (role === memberRole.owner) return true
  if (groupBuy.preemptionType < 2) return false
  const isKnown = db(groupHelpers).filter((row) => row.grouponId === groupBuy.id && row.userId === user.id).length > 0
  return role === memberRole.helper || (groupBuy.preemptionType === 3 && isKnown)
}

function checkTime({ db, clock }: Town, groupBuy: GroupBuyRow, user: Person) {
  const { title, status, startTime = 0, preemptionType, preemptionTime } = settleGroupBuy(groupBuy, clock.now())
  if (!groupBuy.published || status !== groupBuyState.open) {
    throw new Refusal(`「${title}」${getCodeLabel('GroupStatus', status)}，不能下单`)
  }
  const others = preemptionType ? startTime + (preemptionTime ?? 0) * minute : 0
  if (others > clock.now() && !comesFirst(db, groupBuy, user)) throw new Refusal(`「${title}」正在优先购买，请稍后再来`)
}

/** What somebody has ordered in a group-buy and not lost again. */
const orderedBefore = (db: Db, groupBuy: GroupBuyRow, user: Person) =>
  db(groupOrders)
    .filter((order) => order.grouponId === groupBuy.id && order.userId === user.id && isLive(order))
    .flatMap(({ id }) => linesOf(db, id))
    .filter(({ gift }) => !gift)

const hasStock = (db: Db, goods: GoodsRow) => {
  const choices = specificationsOf(db, groupCatalogue, goods.id)
  return (choices.length ? choices : [goods]).some(({ residue }) => residue > 0)
}

/** Whatever must be bought along, as long as it can be bought. */
const requiredIn = (db: Db, { id }: GroupBuyRow) =>
  goodsOf(db, groupCatalogue, id).filter(
    (goods) =>
      goods.required && goods.status === shelf.onSale && !goods.systemDisable && !goods.freeze && hasStock(db, goods),
  )

/** Everything that must hold for an order: tested when it is confirmed, and again when it is made. */
export function checkOrder(town: Town, user: Person, groupBuy: GroupBuyRow, lines: ProposedLine[]) {
  const { db } = town
  checkTime(town, groupBuy, user)
  const before = orderedBefore(db, groupBuy, user)
  checkLines(db, groupCatalogue, lines, before)
  const missing = requiredIn(db, groupBuy).find(({ id }) => !piecesOf([...lines, ...before], id))
  if (missing) throw new Refusal(`请先选购必选商品「${missing.name}」`)
}
