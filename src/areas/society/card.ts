import { changeCircleGroup, type CircleGroup } from '@/api/circleGroup'
import { selectCircleMembers } from '@/api/circleMembers'
import type { ApiResponse } from '@/api/request'
import { changeCorporation } from '@/api/corporation'
import { selectCorporationMembers } from '@/api/corporationMembers'
import type { Place, PlaceMember, PlaceMembersQuery } from '@/api/place'
import type { PagePath } from '@/platform/page'
import { memberRole, placeReview } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What differs between the cards of societies and circles. */
export interface PlaceCardSettings {
  noun: '社团' | '圈子'
  editPage: PagePath
  /** Under review, so that nobody can use the card. */
  isVeiled(place: Place): boolean
  /** Who may be made the owner. */
  selectHeirs(placeId: Id, query: PlaceMembersQuery): Promise<ApiResponse<PlaceMember[]>>
  handOver(id: Id, createUserId: Id): Promise<ApiResponse>
}

export const isApproved = ({ checkStatus }: Place) => checkStatus === placeReview.approved

export const societyCard: PlaceCardSettings = {
  noun: '社团',
  editPage: '/pages/Societies/CreateTeam',
  isVeiled: (society) => !isApproved(society),
  selectHeirs: (corporationId, query) => selectCorporationMembers({ ...query, corporationId, orderType: 0 }),
  handOver: (id, createUserId) => changeCorporation({ id, createUserId }),
}

export const circleCard: PlaceCardSettings = {
  noun: '圈子',
  editPage: '/pages/circle/CreatedCircle',
  isVeiled: (circle) => !isApproved(circle) && (circle as CircleGroup).valid === 0,
  selectHeirs: (circleId, query) => selectCircleMembers({ ...query, circleId, userRole: memberRole.member }),
  handOver: (id, createUserId) => changeCircleGroup({ id, createUserId }),
}
