import type { ArticleRow } from '@/api/article'

type Row = Pick<ArticleRow, 'id' | 'originType'> & { [field: string]: unknown }

const first = (row: Row, ...fields: string[]) => fields.map((field) => row[field]).find(Boolean)

/** The server names a draft's fields in several ways and leaves out what was not written yet. */
export const draftCard = (row: Row) => ({
  ...row,
  coverImgUrl: String(first(row, 'coverImgUrl', 'coverImageUrl', 'coverUrl') ?? ''),
  title: String(row.title ?? ''),
  content: String(first(row, 'content', 'articleContent', 'summary') ?? ''),
  profilePictureUrl: String(first(row, 'profilePictureUrl', 'avatar') ?? '/static/images/headImg.png'),
  userName: String(first(row, 'userName', 'nickName') ?? '我'),
})

export type DraftCard = ReturnType<typeof draftCard>

/** Where a draft is written on; nothing for a kind that this version does not know. */
export function composerOf({ id, originType }: Pick<DraftCard, 'id' | 'originType'>) {
  const post = (Entrance: string) => ({ path: '/pages/release/release' as const, query: { draftId: id, Entrance } })
  const composers = [
    post('RE_MEN'),
    post('SHE_TUAN'),
    { path: '/pages/circle/PublishArticle' as const, query: { draftId: id } },
    // One that announces a giveaway is written as any other post.
    post('RE_MEN'),
  ]
  return composers[originType]
}
