import type { Id } from '@/utils/sameId'
import type { Tag } from './tag'

/** A society or a circle: what both have in common. */
export interface Place {
  id: Id
  name: string
  profileImageUrl: string
  backgroundImageUrl: string
  introduce: string
  tags: Tag[]
  members: number
  hotNum: number
  totalNum: number
  /** A value of `placeReview`. */
  checkStatus: number
  /** The reader's: a value of `memberRole`; -1 or missing for strangers. */
  userRole?: number
}

/** What founds a place or changes it. */
export interface PlaceForm {
  id?: Id | null
  profileImageUrl: string
  backgroundImageUrl: string
  name: string
  introduce: string
  tagIds: Id[]
}

/** Somebody in a place. Rows carry no id of their own. */
export interface PlaceMember {
  userId: Id
  name: string
  profilePictureUrl: string
  userRole: number
  /** As the server writes it. */
  activePercent?: number | string
  banSpeak?: boolean
  /** A value of the code table `ClubMuteTime`. */
  banType?: number
  isBlack?: boolean
}

export interface PlaceMembersQuery {
  page?: number
  size?: number
  name?: string
  /** 0 all, 1 the newest first, 2 the most active first. */
  orderType?: number
  userRole?: number
  isBlack?: boolean
  banSpeak?: boolean
}

/** A step of the moderators, or of a member. */
export interface PlaceLogEntry {
  /** A value of `ClubActionType`. */
  actionType: number
  userId: Id
  userName?: string
  userProfile?: string
  processTime?: string
  articleId?: Id | null
  articleTitle?: string
  articleFilePath?: string
  commentId?: Id | null
  commentContent?: string
}
