import { getArticle, getDraftDataArticle, getDraftListArticle, type ArticleDraft } from '@/api/article'
import { getUserArticle } from '@/api/userPersonal'
import { articleOrigin } from '@/utils/codes'
import { isKnown, type Unanswered } from '@/utils/createOnce'
import { namesOf } from '@/utils/fileAddress'
import { keptText } from '@/utils/keptText'
import { sameId, type Id } from '@/utils/sameId'
import { isMadeSince } from '@/utils/serverTime'

/** A post that was sent without an answer: it may be out all the same. */
export type LostPublication = Unanswered<ArticleDraft>

type Words = Pick<ArticleDraft, 'title' | 'content'>
const wordsOf = ({ title, content }: Words) => JSON.stringify([title, content ?? ''].map(keptText))

/** Whether somebody has written the same post again. */
export const isSamePost = (one: ArticleDraft, other: ArticleDraft) =>
  one.originType === other.originType && wordsOf(one) === wordsOf(other) && namesOf(one.files) === namesOf(other.files)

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
  for (const { id } of newest.filter((post) => !isKnown('article', post.id) && wordsOf(post) === wordsOf(sent))) {
    const { files, createTime } = (await getArticle({ id, originType })).data
    if (namesOf(files) === namesOf(sent.files) && isMadeSince(createTime, since)) return id
  }
  return undefined
}

/** The drafts that a save without an answer may have made. They bear no time. */
export async function findDrafts({ sent }: Unanswered<ArticleDraft>) {
  const newest = (await getDraftListArticle({ page: 1, size: 10 })).data ?? []
  const alike = newest.filter((draft) => draft.originType === sent.originType && wordsOf(draft) === wordsOf(sent))
  const records = await Promise.all(alike.map(({ id }) => getDraftDataArticle(id)))
  return alike.filter((_, index) => namesOf(records[index]!.data.files) === namesOf(sent.files))
}
