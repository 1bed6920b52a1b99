import { post } from './client'

/** From when on a level is reached, and what it allows a leader. */
export interface GrouponUserLevelConfig {
  userLevel: number
  /** Yuan that a member has paid in all, or a leader's score. */
  levelCondition: number | string
  /** Group-buys that may run at once. */
  quantityLimit?: number
  /** Goods in one group-buy. */
  goodsQuantityLimit?: number
  /** Categories that may be made in one group-buy. */
  typeQuantityLimit?: number
  adminQuantityLimit?: number
}

/** In no order. `userRole` 0 asks for the members' levels, 1 for the leaders'. */
export const selectGrouponUserLevelConfig = (query: { userRole: 0 | 1 }) =>
  post<GrouponUserLevelConfig[]>('grouponUserLevelConfig/select', query)
