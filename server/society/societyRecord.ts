import type { Corporation } from '../../src/api/corporation'
import { joinState } from '../../src/utils/codes'
import type { Town } from '../core'
import type { Person } from '../world/people'
import { society } from './placeKinds'
import { openRequests } from './placeLog'
import { placeRecord } from './placeRecord'
import type { PlaceRow } from './places'
import { ofUser, societyFollows } from './societies'

/** The society as this reader gets it. */
export function societyRecord(town: Town, row: PlaceRow, reader: Person | undefined): Corporation {
  const record = placeRecord(town, society, row, reader)
  const hasApplied = openRequests(town, reader?.id).some(({ placeId }) => placeId === row.id)
  return {
    ...record,
    joinMethod: row.joinMethod,
    joinQuestion: row.question,
    joined: record.userRole !== undefined ? joinState.joined : hasApplied ? joinState.applied : joinState.none,
    attention: town.db(societyFollows).filter(ofUser(row.id, reader)).length ? 1 : 0,
  }
}
