import type { GrouponUserLevelConfig } from '../../src/api/grouponUserLevelConfig'
import type { Fen } from '../../src/utils/money'
import { table, type Db } from '../core'

/** What a level takes and allows. */
interface LevelRule extends GrouponUserLevelConfig {
  id: number
  /** 0 members, 1 leaders. */
  userRole: number
}

/** Yuan paid. */
const memberConditions = [0, 100, 500, 1000, 3000, 6000, 10_000, 30_000, 60_000, 99_999]

/** Score; then how many group-buys at once, goods and categories in each, and admins. */
const leaderRules = [
  [0, 1, 50, 5, 1],
  [100, 2, 80, 8, 1],
  [300, 3, 120, 10, 2],
  [800, 4, 160, 12, 2],
  [1500, 5, 200, 15, 2],
  [3000, 6, 300, 20, 3],
  [6000, 8, 400, 25, 3],
  [12_000, 10, 600, 30, 3],
  [30_000, 15, 800, 40, 3],
  [80_000, 20, 1000, 50, 3],
] as const

export const levelRules = table<LevelRule>(
  'levelRules',
  () => [
    ...memberConditions.map((levelCondition, index) => ({ userRole: 0, userLevel: index + 1, levelCondition })),
    ...leaderRules.map(
      ([levelCondition, quantityLimit, goodsQuantityLimit, typeQuantityLimit, adminQuantityLimit], index) => ({
        userRole: 1,
        userLevel: index + 1,
        levelCondition,
        quantityLimit,
        goodsQuantityLimit,
        typeQuantityLimit,
        adminQuantityLimit,
      }),
    ),
  ],
  { always: true },
)

/** What a member has come to by what they have paid. */
export const memberLevel = (db: Db, paid: Fen) =>
  db(levelRules).filter(({ userRole, levelCondition }) => userRole === 0 && Number(levelCondition) * 100 <= paid).length
