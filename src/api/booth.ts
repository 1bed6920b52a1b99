import { stallState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { Payee, Picture } from './payee'
import type { Tag } from './tag'

/** What an owner chooses for a stall; the server keeps it as it was sent. */
export interface BoothSettings extends Payee {
  /** 0 open to all, 1 for those who scanned its code, 2 in the order of a queue. */
  type: number
  title: string
  notice: string
  /** 1 opens and closes it every day by itself. */
  openType: number
  /** Server times of which only hour and minute count. */
  openTime?: string | null
  closeTime?: string | null
}

/** A stall. It travels whole: what a page doesn't know goes back unchanged. */
export interface Booth extends BoothSettings {
  id: Id
  fileDto: Picture[]
  tagDtos: Tag[]
  /** The same tags, as lists have them. */
  tagDto: Tag[]
  /** 1 while it has a rule that gives something along. */
  giftType: number
  /** A value of `stallState`. */
  status: number
  /** A line for cards without a picture. */
  content: string
  ownerId: Id
  ownerName: string
  ownerProfile: string
  likeNum: number
  isLiked: boolean
  /** The reader follows its owner, and has it among their favourites. */
  isAttentionBoothOwner: boolean
  isAttentionBooth: boolean
  /** Of a queue: whose turn it is, the last number given out, and the reader's own. */
  currSerialNo?: number | null
  maxQueueNum?: number | null
  mySerialNo?: number | null
  /** The reader's: 0 owner, 1 admin, 2 anybody else. */
  role: number
  /** An admin's rights, "0,1,2" at most. */
  auths?: string
}

/** What pages send: pictures as addresses, tags by their ids. What is missing stays as it was. */
export type BoothForm = Partial<Booth> & { files?: string[]; tags?: Tag[]; tagIds?: Id[] }

/** A stall in a feed or in search results. */
export type BoothRow = Pick<
  Booth,
  | 'id'
  | 'type'
  | 'title'
  | 'tagDto'
  | 'status'
  | 'openType'
  | 'openTime'
  | 'ownerProfile'
  | 'ownerName'
  | 'likeNum'
  | 'isLiked'
  | 'content'
  | 'currSerialNo'
  | 'maxQueueNum'
  | 'mySerialNo'
  | 'role'
> & {
  /** Its first picture. */
  backgroundFile: string
}

export interface BoothQuery extends PageQuery {
  statusList?: number[]
  status?: number
  orderBy?: number
  title?: string
  keywords?: string
  /** 1: those that the user has opened, scanned or bought at; 2: those that the user runs. */
  selectType?: number
  isDraft?: false
  /** 1: the newest first. */
  sortType?: number
}

/** Answers the new stall's id. */
export const addBooth = (booth: BoothForm) => post<Id>('booth/add', booth)
export const updateBooth = (booth: BoothForm & { id: Id }) => post('booth/update', booth)
/** The reader's drafts, the newest first. */
export const selectDraftBooth = (query: PageQuery) =>
  post<BoothRow[]>('booth/selectDraft', { ...query, status: stallState.draft })
export const selectBooth = (query: BoothQuery) => post<BoothRow[]>('booth/select', query)
export const selectMyAttentionBoothBooth = (query: BoothQuery) =>
  post<BoothRow[]>('booth/selectMyAttentionBooth', query)
/** Answers the copy's id. */
export const copyBooth = (id: Id) => post<Id>('booth/copy', undefined, [id])
export const deleteBooth = (id: Id) => post('booth/delete', undefined, [id])
/** `openNow` 1 opens the stall at once. */
export const publishBooth = (id: Id, openNow: 0 | 1) => post('booth/publish', undefined, [id, openNow])
export const getOneBooth = (id: Id) => post<Booth>('booth/getOne', undefined, [id])
/** What buyers have paid for. */
export interface BoothFigures {
  /** Who has paid. */
  boothNum: number
  /** Yuan. */
  boothMoney: number
  orderNum: number
}
export const getBoothStatisticDataBooth = (id: Id) => post<BoothFigures>('booth/getBoothStatisticData', undefined, [id])
export const closeBooth = (id: Id) => post('booth/close', undefined, [id])
export const openBooth = (id: Id) => post('booth/open', undefined, [id])
export const scanQrCodeBooth = (payload: object) => post('booth/scanQrCode', payload)

/** What a stall's code holds, besides what kind of code it is. */
export interface StallCode {
  id: Id
  /** A value of `stallKind`. */
  type: number
  code: string
}

/** How many stalls somebody has visited, or runs; a missing count is 0. */
export interface BoothCenterStatistic {
  visited?: number
  open?: number
  close?: number
  completed?: number
}

export const generateCodeBooth = (id: Id) => post<StallCode>('booth/generateCode', undefined, [id])
/** The code of a queue, which changes all the time. */
export const getDynamicQrCodeBooth = (id: Id) => post<StallCode>('booth/getDynamicQrCode', undefined, [id])
export const getBoothMaxSerialNoBooth = (id: Id) => post<number>('booth/getBoothMaxSerialNo', undefined, [id])
/** `mode` 0: what the user has visited; 1: what the user runs. */
export const getStatisticDataBooth = (mode: 0 | 1) =>
  post<BoothCenterStatistic | null>('booth/getStatisticData', undefined, [mode])
export const collectBooth = (boothId: Id) => post('booth/collect/insert', { boothId })
export const dropCollectedBooth = (boothId: Id) => post('booth/collect/delete', { boothId })
/** The codes to which buyers send their money. */
export const selectPayTypePicBooth = (id: Id) =>
  post<Pick<Payee, 'payTypeOne' | 'payTypeTwo'> | null>('booth/selectPayTypePic', undefined, [id])
