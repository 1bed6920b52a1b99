import { getMyCorporation } from '@/api/corporation'
import { useClubStore, type ClubInfo } from '@/stores/club'
import { currentSession } from '@/stores/session'

/** The user's own society as the server knows it now; empty for whoever has none. */
export async function readOwnSociety(): Promise<ClubInfo> {
  const session = currentSession()
  const society = (await getMyCorporation()).data ?? {}
  // Somebody else may have signed in meanwhile.
  if (session === currentSession()) useClubStore().setClubInfo(society)
  return society
}

/** The same where it is known already. After a reload or a restart it has to be asked for. */
export async function ownSociety(): Promise<ClubInfo> {
  const { clubInfo } = useClubStore()
  return clubInfo.id ? clubInfo : readOwnSociety()
}
