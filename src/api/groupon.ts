import { picturesOf } from '@/utils/picturesOf'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { Payee, Picture } from './payee'
import type { ApiResponse } from './request'
import type { Tag } from './tag'

/** What a leader chooses for a group-buy; the server keeps it as it was sent. */
export interface GrouponSettings extends Payee {
  /** 1 is price-adjusted: its goods come in boxes and are shared out on the schedule. */
  type: number
  title: string
  notice: string
  /** HTML. */
  detail: string
  /** A value of the code table `GroupSetting`. */
  groupChat: number
  /** A value of the code table `PaymentMethod`; 1 takes a deposit first. */
  payType: number
  /** The deposit in percent of an order's total. */
  payPercent?: number | null
  /** A value of the code table `GroupPriorityPurchaseSetting`. */
  preemptionType: number
  /** Minutes from the opening on. */
  preemptionTime?: number | null
  /** 1 keeps members from cancelling what they have ordered. */
  grouponMemberConfig: number
  /** A value of the code table `GroupCommodityDeliveryMethod`. */
  shipType: number
  /** 2 asks a fee for what waits longer than `stockpileLimit` days. */
  stockpileType: number
  stockpileLimit?: number | null
  /** Price-adjusted ones: 1 lets members rise on the schedule by position cards, `adjustStandard` a card. */
  adjustType: number
  adjustStandard?: number | null
}

/** A group-buy. It travels whole: what a page doesn't know goes back unchanged. */
export interface Groupon extends GrouponSettings {
  id: Id
  fileDtos: Picture[]
  tagDtos: Tag[]
  /** Server times; empty means open at once, and for ever. */
  startTime?: string | null
  endTime?: string | null
  /** Yuan a piece and day. */
  stockpilePrice?: string | null
  /** 1 while it has a rule that gives something along. */
  giftType: number
  /** A value of `groupBuyState`. */
  status: number
  ownerId: Id
  ownerName: string
  /** The leader's picture. */
  profilePictureUrl: string
  /** The leader's level, 1 to 10. */
  level?: number
  /** The first picture. */
  backgroundPictureUrl: string
  /** Progress in percent. */
  purchasedQuantity: number
  isAttention: boolean
  isCollect: boolean
  groupChatId?: Id
  /** The reader's: 0 leader, 1 admin, 2 member. */
  role: number
  /** An admin's rights, "0,1,2" at most. */
  auths?: string
}

/** A group-buy that was asked for by itself. Its cover comes in lists only. */
export type GrouponAnswer = Omit<Groupon, 'backgroundPictureUrl'>

/** A group-buy in a list. */
export type GrouponRow = Pick<
  Groupon,
  | 'id'
  | 'title'
  | 'backgroundPictureUrl'
  | 'tagDtos'
  | 'purchasedQuantity'
  | 'endTime'
  | 'status'
  | 'ownerName'
  | 'profilePictureUrl'
  | 'level'
  | 'role'
>

export interface GrouponQuery extends PageQuery {
  title?: string
  /** 2 recommended, 1 nearly full, 0 closing soon. */
  sortType?: number
  status?: number
  /** 2 published, 0 drafts. */
  valid?: number
  tagId?: Id | null
  /** 1 the reader's own, 0 those they take part in. */
  selectType?: 0 | 1
}

/**
 * What the forms send: the record as it was read, with pictures and tags in the form that the server writes. A field
 * that is missing stays as it was.
 */
export type GrouponForm = Partial<Groupon> & { files?: string[]; tags?: Tag[]; tagIds?: Id[] }

export interface AdditionalCharge {
  /** 3 says that no further final payment will come. */
  addType: number
  grouponId: Id
  amount?: number | string
  remark?: string
  orderIds?: Id[]
  isAll?: number | boolean
}

export const selectGroupon = (query: GrouponQuery) => post<GrouponRow[]>('groupon/select', query)
/** The reader's drafts, the newest first. */
export const selectDraftDataGroupon = (query: PageQuery) =>
  post<GrouponRow[]>('groupon/selectDraftData', { ...query, valid: 0, selectType: 1 })
export async function getOneGroupon(id: Id): Promise<ApiResponse<Groupon>> {
  const { data, ...answer } = await post<GrouponAnswer>('groupon/getOne', undefined, [id])
  return { ...answer, data: data && { ...data, backgroundPictureUrl: picturesOf(data.fileDtos)[0] ?? '' } }
}
/** Answers the new group-buy's id. */
export const createGroupon = (groupon: GrouponForm) => post<Id>('groupon/create', groupon)
/** Creates or saves a draft; answers its id. */
export const draftGroupon = (groupon: GrouponForm) => post<Id>('groupon/draft', groupon)
export const updateGroupon = (groupon: GrouponForm) => post('groupon/update', groupon)
export const publishGroupon = (id: Id) => post('groupon/publish', undefined, [id])
/** Answers the copy's id: a draft with the same goods and settings. */
export const copyGroupon = (id: Id) => post<Id>('groupon/copy', undefined, [id])
export const deleteGroupon = (id: Id) => post('groupon/delete', undefined, [id])
/** Off the shelf, back on it, to its end, and called off. */
export const suspendGroupon = (id: Id) => post('groupon/suspendGroupon', undefined, [id])
export const startGroupon = (id: Id) => post('groupon/startGroupon', undefined, [id])
export const endGroupon = (id: Id) => post('groupon/endGroupon', undefined, [id])
export const abortiveGroupon = (id: Id) => post('groupon/abortiveGroupon', undefined, [id])
/** Answers how many orders still wait for a payment. */
export const validateEndGroupGroupon = (id: Id) => post<number>('groupon/validateEndGroup', undefined, [id])
export const additionallyChargeGroupon = (charge: AdditionalCharge) => post('groupon/additionallyCharge', charge)

/** A leader's own codes, for whoever pays them directly. */
export interface PayeeCodes {
  title?: string
  payTypeOne?: string | null
  payTypeTwo?: string | null
}
export const selectPayTypePicGroupon = (ids: Id[]) => post<PayeeCodes[]>('groupon/selectPayTypePic', { ids })

/** How somebody does as a member or as a leader. */
export interface GrouponStatistics {
  level?: number
  /** Group-buys that are open, closed, and full. */
  progress?: number
  expired?: number
  completed?: number
}
export const getUserStatisticDataGroupon = (mode: 0 | 1) =>
  post<GrouponStatistics>('groupon/getUserStatisticData', undefined, [mode])

/** What members have paid for. */
export interface GrouponFigures {
  /** Who has paid. */
  grouponNum: number
  /** Yuan. */
  grouponMoney: number
  orderNum: number
}
export const getStatisticDataGroupon = (id: Id) => post<GrouponFigures>('groupon/getStatisticData', undefined, [id])
export const selectMyCollectGroupon = (query: PageQuery & { status?: number }) =>
  post<GrouponRow[]>('groupon/selectMyCollect', query)
