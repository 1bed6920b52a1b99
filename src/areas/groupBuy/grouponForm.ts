import { getOneGroupon, type Groupon, type GrouponForm } from '@/api/groupon'
import type { Id } from '@/utils/sameId'

/** A record as the server takes it back: it brings pictures and tags in one form and wants them in another. */
const grouponForm = (record: Groupon): GrouponForm => ({
  ...record,
  files: (record.fileDtos ?? []).map(({ filePath }) => filePath),
  tags: record.tagDtos ?? [],
  tagIds: (record.tagDtos ?? []).map(({ id }) => id),
})

export const readGrouponForm = async (id: Id) => grouponForm((await getOneGroupon(id)).data)

export const withTagIds = <Form extends GrouponForm>(form: Form) => ({
  ...form,
  tagIds: (form.tags ?? []).map(({ id }) => id),
})

/** How a group-buy presents itself. */
export const introductionOf = (record: GrouponForm) => ({
  title: record.title ?? '',
  files: record.files ?? [],
  tags: record.tags ?? [],
  notice: record.notice ?? '',
  detail: record.detail ?? '',
  startTime: record.startTime,
  endTime: record.endTime,
})
