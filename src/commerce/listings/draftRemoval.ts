import type { ApiResponse } from '@/api/request'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

interface DraftRemoval {
  isDraft: (id: Id) => Promise<boolean>
  remove: (id: Id) => Promise<ApiResponse>
  /** Said where it isn't one any more. */
  published: string
}

/** Deletes a draft, but no shop: another phone may have published it since the list came. */
export const draftRemoval =
  ({ isDraft, remove, published }: DraftRemoval) =>
  async (id: Id) => {
    if (await isDraft(id)) return remove(id)
    toast(published)
    throw published
  }
