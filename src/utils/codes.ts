/**
 * Names for the server's whole numbers; their labels stand in codeTable.ts. The same number means something else
 * in each family: 3 is a cancelled order of a group-buy or a stall, and one of a store that waits to be shipped.
 */

export const groupBuyState = { waiting: 0, open: 1, closed: 2, takenDown: 3, abandoned: 4 } as const
export const stallState = { draft: 0, waiting: 1, open: 2, closed: 3, ended: 4 } as const
export const storeState = { draft: 0, open: 1, takenDown: 2, ended: 3 } as const

export const groupOrderState = {
  unpaid: 0,
  paid: 1,
  timedOut: 2,
  cancelled: 3,
  restDue: 4,
  restPaid: 5,
  toDispatch: 6,
  toShip: 7,
  shipped: 8,
  received: 9,
  done: 10,
} as const

export const stallOrderState = {
  unpaid: 0,
  toVerify: 1,
  timedOut: 2,
  cancelled: 3,
  verified: 4,
  done: 5,
  passed: 6,
} as const

/** How far the money for a stall's order has come. `refundLost`: it didn't arrive, and can be asked for again. */
export const stallPayment = { due: 0, paid: 2, refunded: 6, refundLost: 7 } as const

/** Who may order at a stall: everybody, who has scanned its code today, or whose turn it is. */
export const stallKind = { open: 0, scan: 1, queue: 2 } as const

/** A place in the line of a stall. */
export const queueState = {
  waiting: 0,
  timedOut: 1,
  cancelled: 2,
  passed: 3,
  ordered: 4,
  paid: 5,
  verified: 6,
  done: 7,
} as const

export const storeOrderState = {
  unpaid: 0,
  restDue: 1,
  paid: 2,
  toShip: 3,
  shipped: 4,
  received: 5,
  done: 6,
  timedOut: 7,
  cancelled: 8,
} as const

/** A store's order on its way to somebody else. */
export const storeTransferState = { reviewed: 0, approved: 1, refused: 2, received: 3, withdrawn: 4 } as const

export const dispatchState = {
  unpaid: 0,
  toShip: 1,
  shipped: 2,
  received: 3,
  cancelled: 4,
  done: 5,
} as const

/** How far the money for a parcel has come. */
export const dispatchPayment = { due: 0, paying: 1, paid: 2, failed: 3, timedOut: 4, refundAgain: 7 } as const

/** Where a post belongs: the home feed, a society, a circle, or a giveaway that it announces. */
export const articleOrigin = { feed: 0, society: 1, circle: 2, giveaway: 3 } as const

/** What somebody is in a society or a circle; helpers are its vice owners or administrators. */
export const memberRole = { owner: 0, helper: 1, member: 2 } as const

/** The same in a group chat, whose row stays with somebody who has left. */
export const chatRole = { ...memberRole, left: 3 } as const

/** How close somebody has come to a society. */
export const joinState = { none: 0, applied: 1, joined: 2 } as const

/** Where the platform's review of a society or a circle stands. */
export const placeReview = { waiting: 0, reviewing: 1, approved: 2, refused: 3 } as const

/** What a society's or a circle's log tells of; the rest of the code's table is for other lists. */
export const ClubActionType = {
  join: 0,
  black: 1,
  mute: 2,
  hidePost: 3,
  pin: 5,
  excellent: 6,
  leave: 7,
  hideComment: 9,
} as const

/** Who publishes an activity. */
export const publisher = { official: 0, society: 1 } as const

export const realNameState = { untried: 0, interrupted: 1, verified: 2, failed: 3 } as const
export const lotteryState = { open: 0, drawn: 1, cancelled: 2 } as const
/** What a giveaway asks of whoever joins it: the first and the last mean the post that announces it. */
export const lotteryCondition = { like: 0, follow: 1, collect: 2 } as const
/** What somebody is to a giveaway. */
export const lotteryPart = { joined: 0, lost: 1, won: 2, stranger: 3 } as const

/** A payment of a group-buy order, and where it stands. */
export const paymentKind = { full: 0, deposit: 1, rest: 2, difference: 3, surcharge: 4, refund: 5 } as const
/** `refundAgain`: money that went back didn't arrive, and can be asked for again. */
export const paymentState = { later: 0, due: 1, paid: 2, refundAgain: 6 } as const

/** A row of the wallet's statement. */
export const walletFlow = { expense: 0, income: 1, withdrawal: 3 } as const

/** What money came from or went to. */
export const moneySource = { dispatch: 0, stallOrder: 1, goods: 2, freight: 3, storageFee: 4, storeOrder: 5 } as const

/** Where the money of a row stands, and the review that a withdrawal goes through first. */
export const walletFlowState = { applied: 0, paying: 1, paid: 2, settled: 3, failed: 4 } as const
export const withdrawalReview = { waiting: 0, approved: 1, refused: 2 } as const

/** What a postage template names amounts for, and what one of its entries says of its provinces. */
export const postageRule = { parcel: 0, piece: 1 } as const
export const postageEntry = { charge: 0, barred: 1 } as const

/** Who collects the money: the seller by codes of their own, or the platform. */
export const collection = { ownCodes: 0, platform: 1 } as const

/** What somebody reports. */
export const reportKind = {
  user: 0,
  comment: 1,
  post: 2,
  place: 4,
  shop: 5,
  stall: 6,
  giveaway: 7,
  groupChat: 8,
} as const

/** What a coupon takes its amount off. */
export const couponKind = { goods: 0, freight: 1 } as const

/** What the schedule's record tells of. `transferSet` and `transferOrder` have a twin each, from older times. */
export const scheduleDeed = {
  split: 0,
  removeSplit: 1,
  undo: 2,
  undoOwn: 3,
  addSets: 4,
  move: 5,
  rise: 6,
  transferSet: 7,
  transferOrder: 8,
} as const

/** What of an order goes to somebody else: all of it, as lists of orders or the schedule offer it, or one goods. */
export const transferScope = { listedOrder: 0, wholeOrder: 1, oneGoods: 2 } as const

/** What it costs to leave paid goods with the leader. */
export const storageFee = { none: 0, afterDays: 2 } as const

/** How an order came to be. */
export const groupOrderKind = { bought: 0, handedOver: 1, divided: 2, merged: 3 } as const

/** What a newcomer's coupon is earned by: opening its page, a post with a hot score, users invited. */
export const couponCondition = { free: 0, hotPost: 1, invitations: 2 } as const

/** Where a cart line, an order or a card comes from. */
export const shopKind = { groupBuy: 0, stall: 1, store: 4 } as const

/** Whether a goods stands in the shop or waits to be put there. */
export const shelf = { onSale: 1, waiting: 2 } as const

/** Where a goods moves in its list: one place up, to the top, one place down, to the bottom. */
export const goodsMove = { up: 0, top: 1, down: 2, bottom: 3 } as const
export type GoodsMove = CodeOf<typeof goodsMove>

/** How a batch changes a figure. */
export const batchOperator = { add: 0, subtract: 1, set: 2 } as const

/** What somebody is to a group-buy; not the `role` of the group-buy's own record. */
export const preemptionRole = { admin: 0, priorityMember: 1 } as const

/** What an admin may do. All three together are the leader's rights. */
export const GroupAdminPermission = { settings: 0, goods: 1, orders: 2 } as const

/** What somebody is to a personal store, by their rights; not the `role` with which its admins are asked for. */
export const storeRole = { owner: 0, goodsAdmin: 1, buyer: 2, orderAdmin: 3, admin: 4 } as const

/** What the owner of a personal store lets an admin do. */
export const storeAdminRight = { goods: 1, orders: 2 } as const

/** One of the numbers of a family: `CodeOf<typeof groupOrderState>`. */
export type CodeOf<Family extends Record<string, number>> = Family[keyof Family]
