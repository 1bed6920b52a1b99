import { storeState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { Payee, Picture } from './payee'
import type { Tag } from './tag'

/** What an owner chooses for a personal store; the server keeps it as it was sent. */
export interface PersonalStoreSettings extends Payee {
  name: string
  typeId?: Id
  notice: string
  /** HTML. */
  detail: string
  /** 1 takes buyers into the store's group chat. */
  shopChatGroupType: number
  /** The postage template that prices the freight. */
  postageTemplate?: Id | null
}

/** A personal store. It travels whole: what a page doesn't know goes back unchanged. */
export interface PersonalStore extends PersonalStoreSettings {
  id: Id
  fileDto: Picture[]
  /** The first picture. */
  shopPic: string
  tagDto: Tag[]
  /** The same tags, as cards have them. */
  tagDtos: Tag[]
  /** A value of `storeState`. */
  status: number
  /** 1 when the platform has closed it. */
  systemDisable: number
  shopChatGroupId?: Id
  ownerId: Id
  ownerName: string
  ownerProfile: string
  /** The same picture, for the card and the poster of the back office. */
  profilePictureUrl: string
  /** Behind the poster. */
  backgroundPictureUrl: string
  isAttention: boolean
  isCollected: boolean
  /** The reader's: 0 owner, 1 admin for goods, 2 buyer, 3 admin for orders, 4 admin for both. */
  role: number
  /** An admin's rights on orders. */
  auth?: string
}

/** What pages send: pictures as addresses, tags by their ids. What is missing stays as it was. */
export type PersonalStoreForm = Partial<PersonalStore> & {
  /** The first form's pictures; those of the edit page are `files`. */
  shopPics?: string[]
  files?: string[]
  tags?: Tag[]
  tagIds?: Id[]
}

/** A store in a list. */
export type PersonalStoreRow = Pick<
  PersonalStore,
  'id' | 'name' | 'shopPic' | 'status' | 'tagDtos' | 'ownerProfile' | 'ownerName' | 'profilePictureUrl'
>

interface BusinessListQuery extends PageQuery {
  /** 0 recommended, 1 popular, 2 newest. */
  orderBy: number
  typeId?: Id | null
}

/** How many stores somebody owns or helps to run; a missing count is 0. */
export interface PersonalStoreStatistics {
  businessNum?: number
  endNum?: number
}

/** Answers the new store's id. */
export const insertPersonalStore = (store: PersonalStoreForm) => post<Id>('personalStore/insert', store)
export const updatePersonalStore = (store: PersonalStoreForm & { id: Id }) => post('personalStore/update', store)
export const selectPersonalStoreById = (id: Id) => post<PersonalStore>('personalStore/select', undefined, [id])
/** Answers the store's id. */
export const saveDraftPersonalStore = (store: PersonalStoreForm) => post<Id>('personalStore/saveDraft', store)
export const publishPersonalStore = (id: Id) => post('personalStore/publish', undefined, [id])
export const deletePersonalStore = (id: Id) => post('personalStore/delete', undefined, [id])
/** `status`: taken down, or open again. */
export const changeStatusPersonalStore = (id: Id, status: number) =>
  post('personalStore/changeStatus', undefined, [id, status])
/** Ends it for good. */
export const finishPersonalStore = (id: Id) => post('personalStore/finish', undefined, [id])
/** Answers the id of the copy, a draft. */
export const copyPersonalStore = (id: Id) => post<Id>('personalStore/copy', undefined, [id])
/** The reader's drafts, the newest first. */
export const selectDraftPersonalStore = (query: PageQuery) =>
  post<PersonalStoreRow[]>('personalStore/selectDraft', { ...query, status: storeState.draft })
/** The stores that the user owns or helps to run. */
export const selectManagerListPersonalStore = (query: PageQuery & { statusList: number[] }) =>
  post<PersonalStoreRow[]>('personalStore/selectManagerList', query)
/** The stores that buyers can visit. */
export const selectBusinessListPersonalStore = (query: BusinessListQuery) =>
  post<PersonalStoreRow[]>('personalStore/selectBusinessList', query)
export const selectStatisticDataPersonalStore = () =>
  post<PersonalStoreStatistics | null>('personalStore/selectStatisticData', {})
/** The codes to which buyers send their money. */
export const selectPayTypePicPersonalStore = (id: Id) =>
  post<Pick<Payee, 'payTypeOne' | 'payTypeTwo'> | null>('personalStore/selectPayTypePic', undefined, [id])
