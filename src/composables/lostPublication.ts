import { getArticle, type ArticleDraft } from '@/api/article'
import { getUserArticle } from '@/api/userPersonal'
import { articleOrigin } from '@/utils/codes'
import { fileAddress, nameInAddress, type StoredFile } from '@/utils/fileAddress'
import { sameId, type Id } from '@/utils/sameId'
import { isMadeSince } from '@/utils/serverTime'

/** A post that was sent without an answer: it may be out all the same. */
export interface LostPublication {
  sent: ArticleDraft
  /** When the sending began, by this phone's clock. */
  since: number
}

/** Every upload has a name of its own; the server adds sizes to the addresses. */
const namesOf = (files: readonly StoredFile[] | null | undefined) =>
  (files ?? []).map((file) => nameInAddress(fileAddress(file))).join()

type Words = Pick<ArticleDraft, 'title' | 'content'>
const wordsOf = ({ title, content }: Words) => JSON.stringify([title.trim(), (content ?? '').trim()])

/**
 * The id of the lost post, if it has come out. People repeat their words, so only its files and its time tell it from an
 * older one. In doubt it isn't out: a post that stands there twice can be deleted, an overwritten one is gone. One that was
 * found before may have been deleted since.
 */
export async function findPublished({ sent, since }: LostPublication, knownId = sent.id): Promise<Id | undefined> {
  const { originType } = sent
  const kind = originType === articleOrigin.giveaway ? articleOrigin.feed : originType
  const newest = (await getUserArticle({ page: 1, size: 10 }, 0, kind)).data ?? []
  if (knownId) return newest.find(({ id }) => sameId(id, knownId))?.id
  for (const { id } of newest.filter((post) => wordsOf(post) === wordsOf(sent))) {
    const { files, createTime } = (await getArticle({ id, originType })).data
    if (namesOf(files) === namesOf(sent.files) && isMadeSince(createTime, since)) return id
  }
  return undefined
}
