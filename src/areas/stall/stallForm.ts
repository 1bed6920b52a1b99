import { getOneBooth, type Booth, type BoothForm } from '@/api/booth'
import type { Tag } from '@/api/tag'
import type { Id } from '@/utils/sameId'

/** A record as the server takes it back: it brings pictures and tags in one form and wants them in another. */
const boothForm = (record: Booth): BoothForm => ({
  ...record,
  files: (record.fileDto ?? []).map(({ filePath }) => filePath),
  tags: record.tagDtos ?? [],
})

export const readBoothForm = async (id: Id) => boothForm((await getOneBooth(id)).data)

export const withTagIds = <Form extends { tags: Tag[] }>(form: Form) => ({
  ...form,
  tagIds: form.tags.map(({ id }) => id),
})

/** How a stall introduces itself, and its hours. */
export interface StallIntroduction {
  title: string
  files: string[]
  tags: Tag[]
  notice: string
  /** 1 opens and closes it every day by itself. */
  openType: number
  openTime: string | null
  closeTime: string | null
}

export const introductionOf = (record: BoothForm): StallIntroduction => ({
  title: record.title ?? '',
  files: record.files ?? [],
  tags: record.tags ?? [],
  notice: record.notice ?? '',
  openType: record.openType || 0,
  openTime: record.openTime || null,
  closeTime: record.closeTime || null,
})
