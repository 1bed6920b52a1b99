import type { ApiResponse } from '@/api/request'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

interface DraftRemoval {
  read: (id: Id) => Promise<ApiResponse<{ status: number }>>
  remove: (id: Id) => Promise<ApiResponse>
  /** The status of a draft. */
  draft: number
  /** Said where it isn't one any more. */
  published: string
}

/** Deletes a draft, but no shop: another phone may have published it since the list came. */
export const draftRemoval =
  ({ read, remove, draft, published }: DraftRemoval) =>
  async (id: Id) => {
    const { data } = await read(id)
    if (data.status === draft) return remove(id)
    toast(published)
    throw published
  }
