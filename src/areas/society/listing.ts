import { selectCircleGroup } from '@/api/circleGroup'
import { selectCorporation, selectMyAttentionCorporation } from '@/api/corporation'
import type { PageQuery } from '@/api/paging'
import type { Place } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import type { PagePath } from '@/platform/page'
import { placeReview } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

type Answer = Promise<ApiResponse<Place[]>>

/** How societies or circles are found. */
export interface PlaceListing {
  noun: '社团' | '圈子'
  homePage: PagePath
  selectByTag(tagId: Id, page: PageQuery): Answer
  selectByKeyword(keyword: string, page: number, pageSize: number): Answer
  /** Those that the user follows. Circles can't be followed. */
  selectFollowed?(page: PageQuery): Answer
}

const { approved: checkStatus } = placeReview

export const societyListing: PlaceListing = {
  noun: '社团',
  homePage: '/pages/Societies/SocietiesHome',
  selectByTag: (tagId, page) => selectCorporation({ ...page, tagIds: [tagId], checkStatus }),
  selectByKeyword: (keyword, page, pageSize) => selectCorporation({ keyword, page, pageSize, checkStatus }),
  selectFollowed: selectMyAttentionCorporation,
}

export const circleListing: PlaceListing = {
  noun: '圈子',
  homePage: '/pages/circle/HomeCircle',
  selectByTag: (tagId, page) => selectCircleGroup({ ...page, tagIds: [tagId], checkStatus }),
  selectByKeyword: (keyword, page, pageSize) => selectCircleGroup({ keyword, page, pageSize, checkStatus }),
}
