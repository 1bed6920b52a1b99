import { getOneGroupon, type Groupon, type GrouponForm } from '@/api/groupon'
import type { Id } from '@/utils/sameId'

/** A record as the server takes it back: it brings pictures and tags in one form and wants them in another. */
export const grouponForm = (record: Groupon): GrouponForm => ({
  ...record,
  files: (record.fileDtos ?? []).map(({ filePath }) => filePath),
  tags: record.tagDtos ?? [],
  tagIds: (record.tagDtos ?? []).map(({ id }) => id),
})

export const readGrouponForm = async (id: Id) => grouponForm((await getOneGroupon(id)).data)
