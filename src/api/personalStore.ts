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

/** A store in a list. */
export type PersonalStoreRow = Pick<PersonalStore, 'id' | 'name' | 'shopPic' | 'tagDtos' | 'ownerProfile' | 'ownerName'>

export interface BusinessListQuery extends PageQuery {
  /** 0 recommended, 1 popular, 2 newest. */
  orderBy: number
  typeId?: Id | null
}

/** The stores that buyers can visit. */
export const selectBusinessListPersonalStore = (query: BusinessListQuery) =>
  post<PersonalStoreRow[]>('personalStore/selectBusinessList', query)
