import { getOneGroupon, selectDraftDataGroupon } from '@/api/groupon'
import { sameId, type Id } from '@/utils/sameId'

const size = 10

/** The record of a group-buy doesn't tell: only its leader's drafts do, page by page. */
export async function isDraft(id: Id) {
  for (let page = 1; ; page++) {
    const { data } = await selectDraftDataGroupon({ page, size })
    if (data.some((draft) => sameId(draft.id, id))) return true
    if (data.length < size) break
  }
  // Refused where it is gone altogether.
  await getOneGroupon(id)
  return false
}
