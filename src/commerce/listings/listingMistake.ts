import type { Tag } from '@/api/tag'

export const mostTags = 5

/** What an introduction still lacks, in words; nothing when it is complete. */
export function listingMistake({ title, files, tags }: { title?: string; files: string[]; tags: Tag[] }) {
  if (!title?.trim()) return '请填写标题'
  if (!files.length) return '请上传至少一张图片'
  return tags.length > mostTags ? `标签最多选择 ${mostTags} 个` : ''
}
