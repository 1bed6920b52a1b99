import { selectPersonalStoreById, type PersonalStoreForm } from '@/api/personalStore'
import type { Tag } from '@/api/tag'
import { listingMistake } from '@/commerce/listings/listingMistake'
import type { Id } from '@/utils/sameId'

/** How a store introduces itself. */
export interface StoreIntroduction {
  name: string
  files: string[]
  tags: Tag[]
  typeId?: Id
  notice: string
  /** HTML. */
  detail: string
}

export const introductionOf = (record: PersonalStoreForm): StoreIntroduction => ({
  name: record.name ?? '',
  files: record.files ?? [],
  tags: record.tags ?? [],
  typeId: record.typeId,
  notice: record.notice ?? '',
  detail: record.detail ?? '',
})

/** A record as the server takes it back: it brings pictures and tags in one form and wants them in another. */
export async function readStoreForm(id: Id): Promise<PersonalStoreForm> {
  const { data } = await selectPersonalStoreById(id)
  return { ...data, files: (data.fileDto ?? []).map(({ filePath }) => filePath), tags: data.tagDto ?? [] }
}

export const withIds = <Form extends Pick<StoreIntroduction, 'tags' | 'typeId'>>(form: Form) => ({
  ...form,
  tagIds: form.tags.map(({ id }) => id),
  category: { id: form.typeId },
})

export const introductionMistake = ({ name: title, files, tags, typeId }: StoreIntroduction) =>
  listingMistake({ title, files, tags }) || (typeId ? '' : '请选择所属分类')
