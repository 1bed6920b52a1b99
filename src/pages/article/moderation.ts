import type { Article } from '@/api/article'
import { cancelHiddenComment, hiddenComment, type ArticleInteract, type CommentEntrance } from '@/api/articleInteract'
import { removeBanSpeakCircleMembers, toBanSpeakCircleMembers } from '@/api/circleMembers'
import {
  articleHiddenCircleOperate,
  articleRemoveHiddenCircleOperate,
  articleRemoveTopCircleOperate,
  articleTopCircleOperate,
} from '@/api/circleOperate'
import {
  articleExcellentCorporationApply,
  articleHiddenCorporationApply,
  articleRemoveExcellentCorporationApply,
  articleRemoveHiddenCorporationApply,
  articleRemoveTopCorporationApply,
  articleTopCorporationApply,
} from '@/api/corporationApply'
import {
  removeBanSpeakCorporationMembers,
  removeBlackListCorporationMembers,
  toBanSpeakCorporationMembers,
  toBlackListCorporationMembers,
} from '@/api/corporationMembers'
import { toastTimeout } from '@/api/reasonText'
import { quietly } from '@/api/quietly'
import type { ApiResponse } from '@/api/request'
import { useRetriedRecord } from '@/composables/useRetriedRecord'
import { emitAppEvent } from '@/platform/events'
import { confirmDialog, toast } from '@/platform/messages'
import { useClubStore } from '@/stores/club'
import { getAccessToken } from '@/stores/session'
import { articleOrigin } from '@/utils/codes'
import { confirmMuteTime } from '@/utils/muteTime'
import { ownSociety } from '@/utils/ownSociety'
import { sameId, type Id } from '@/utils/sameId'

type ModeratedPlace = 'society' | 'circle'

const isModerator = (userRole: Id | undefined) => ['0', '1'].includes(String(userRole))

/** After a reload nobody has asked yet which society the reader helps to run. */
export function useModeratedSociety(originType: Id | undefined, userRole: Id | undefined) {
  if (Number(originType) !== articleOrigin.society || !isModerator(userRole)) return
  const load = async () => ({ data: getAccessToken() ? await ownSociety() : undefined })
  quietly(() => useRetriedRecord(load, { everyShow: true }))
}

/** Where the reader keeps order over this post, by the place and the role that the page was opened with. */
export function moderatedPlace(
  { originId }: Pick<Article, 'originId'>,
  originType: Id | undefined,
  userRole: Id | undefined,
): ModeratedPlace | undefined {
  if (!isModerator(userRole)) return undefined
  if (Number(originType) === articleOrigin.circle) return 'circle'
  const isOwnSociety = Number(originType) === articleOrigin.society && sameId(originId, useClubStore().clubInfo.id)
  return isOwnSociety ? 'society' : undefined
}

export type PostFlag = 'isTop' | 'isQuantity' | 'isVisible'
type PostCall = (post: { articleId: Id; originId?: Id | null }) => Promise<ApiResponse>

/** For each flag the call that clears it and the call that sets it. */
const postCalls: Record<ModeratedPlace, Partial<Record<PostFlag, readonly [clear: PostCall, set: PostCall]>>> = {
  society: {
    isTop: [articleRemoveTopCorporationApply, articleTopCorporationApply],
    isQuantity: [articleRemoveExcellentCorporationApply, articleExcellentCorporationApply],
    isVisible: [articleRemoveHiddenCorporationApply, articleHiddenCorporationApply],
  },
  circle: {
    isTop: [articleRemoveTopCircleOperate, articleTopCircleOperate],
    isVisible: [articleRemoveHiddenCircleOperate, articleHiddenCircleOperate],
  },
}

export const canFlag = (place: ModeratedPlace, flag: PostFlag) => flag in postCalls[place]

/** Switches a flag of the post; answers its new value, or nothing when the server refused. */
export async function flagPost(place: ModeratedPlace, flag: PostFlag, post: Article) {
  const value = post[flag] ? 0 : 1
  // Only a society wants to be named, and only for what stands on top of it.
  const originId = place === 'society' && flag === 'isTop' ? post.originId : undefined
  try {
    await postCalls[place][flag]![value]({ articleId: post.id, originId })
    return value
  } catch (reason) {
    return toastTimeout(reason)
  }
}

const memberCalls = {
  society: {
    mute: (userId: Id, corporationId: Id, banType: number) =>
      toBanSpeakCorporationMembers({ userId, corporationId, banType }),
    unmute: (userId: Id, corporationId: Id) => removeBanSpeakCorporationMembers({ userId, corporationId }),
  },
  circle: {
    mute: (userId: Id, circleId: Id, banType: number) => toBanSpeakCircleMembers({ userId, circleId, banType }),
    unmute: (userId: Id, circleId: Id) => removeBanSpeakCircleMembers({ userId, circleId }),
  },
}

interface CommentedPost {
  contentData: Pick<Article, 'originId'>
  articleId: Id
  originId: Id | null
  originType?: Id
  entrance?: CommentEntrance
}

/** What moderators do about one comment. Each step asks first; a refusal changes nothing. */
export function commentModeration(post: CommentedPost) {
  async function ask(question: string, act: () => Promise<ApiResponse>, done: (answer: ApiResponse) => void) {
    if (!(await confirmDialog(question))) return
    const answer = await act().catch(toastTimeout)
    if (answer) done(answer)
    emitAppEvent('place-changed')
  }
  const say = ({ message }: ApiResponse) => toast(message || '操作成功')

  async function mute(comment: ArticleInteract) {
    const calls = memberCalls[Number(post.originType) === articleOrigin.circle ? 'circle' : 'society']
    const placeId = post.contentData.originId!
    if (comment.isBanSpeak) {
      return ask(
        '是否确认移除该成员的禁言？',
        () => calls.unmute(comment.userId, placeId),
        (answer) => {
          comment.isBanSpeak = false
          say(answer)
        },
      )
    }
    const time = await confirmMuteTime()
    if (time === undefined) return
    const answer = await calls.mute(comment.userId, placeId, time).catch(toastTimeout)
    if (answer) {
      comment.isBanSpeak = true
      say(answer)
    }
    emitAppEvent('place-changed')
  }

  function blacklist(comment: ArticleInteract) {
    const member = { userId: comment.userId, corporationId: useClubStore().clubInfo.id! }
    return comment.isBlacked
      ? ask(
          '是否确认移除该成员的拉黑？',
          () => removeBlackListCorporationMembers(member),
          () => void (comment.isBlacked = false),
        )
      : ask(
          '是否确认拉黑该成员？',
          () => toBlackListCorporationMembers(member),
          (answer) => {
            comment.isBlacked = Number(answer.code) === 200
            say(answer)
          },
        )
  }

  function hide(comment: ArticleInteract) {
    const { articleId, originId, entrance } = post
    const target = { id: comment.id, articleId, originId, entrance }
    return ask(
      comment.hidden ? '是否确认取消隐藏该评论？' : '是否确认隐藏该评论？',
      () => (comment.hidden ? cancelHiddenComment(target) : hiddenComment(target)),
      (answer) => {
        comment.hidden = comment.hidden ? 0 : 1
        say(answer)
      },
    )
  }

  return { mute, blacklist, hide }
}
