import {
  cancelAdministratorCircleMembers,
  selectCircleMembers,
  setAdministratorCircleMembers,
} from '@/api/circleMembers'
import {
  cancelAdministratorCorporationMembers,
  selectCorporationMembers,
  setAdministratorCorporationMembers,
} from '@/api/corporationMembers'
import type { PlaceMember, PlaceMembersQuery } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import { memberRole } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What differs between the vice owners of a society and the administrators of a circle. */
export interface PlaceHelpersSettings {
  word: string
  selectHelpers: (placeId: Id) => Promise<ApiResponse<PlaceMember[]>>
  selectMembers: (placeId: Id, query: PlaceMembersQuery) => Promise<ApiResponse<PlaceMember[]>>
  appoint: (userId: Id, placeId: Id) => Promise<ApiResponse>
  dismiss: (userId: Id, placeId: Id) => Promise<ApiResponse>
}

export const societyHelpers: PlaceHelpersSettings = {
  word: '副社',
  // Without a size the server answers its first ten.
  selectHelpers: (corporationId) =>
    selectCorporationMembers({ corporationId, orderType: 0, userRole: memberRole.helper, page: 1, size: 1000 }),
  selectMembers: (corporationId, query) =>
    selectCorporationMembers({ ...query, corporationId, orderType: 0, userRole: memberRole.member }),
  appoint: (userId, corporationId) => setAdministratorCorporationMembers({ userId, corporationId }),
  dismiss: (userId, corporationId) => cancelAdministratorCorporationMembers({ userId, corporationId }),
}

export const circleHelpers: PlaceHelpersSettings = {
  word: '管理员',
  selectHelpers: (circleId) => selectCircleMembers({ circleId, userRole: memberRole.helper }),
  selectMembers: (circleId, query) => selectCircleMembers({ ...query, circleId, userRole: memberRole.member }),
  appoint: (userId, circleId) => setAdministratorCircleMembers({ userId, circleId }),
  dismiss: (userId, circleId) => cancelAdministratorCircleMembers({ userId, circleId }),
}
