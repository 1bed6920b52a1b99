import { cancelHiddenComment, hiddenComment, type CommentEntrance } from '@/api/articleInteract'
import { removeBanSpeakCircleMembers, toBanSpeakCircleMembers } from '@/api/circleMembers'
import {
  articleHiddenCircleOperate,
  articleRemoveHiddenCircleOperate,
  selectCircleOperate,
  type CircleOperate,
} from '@/api/circleOperate'
import {
  articleRemoveExcellentCorporationApply,
  articleRemoveHiddenCorporationApply,
  articleRemoveTopCorporationApply,
  selectCorporationApply,
  type CorporationApply,
} from '@/api/corporationApply'
import { removeBanSpeakCorporationMembers, removeBlackListCorporationMembers } from '@/api/corporationMembers'
import type { PageQuery } from '@/api/paging'
import type { PlaceLogEntry } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import { ClubActionType } from '@/utils/codes'
import { chooseMuteTime } from '@/utils/muteTime'
import type { Id } from '@/utils/sameId'

export type LogEntry = PlaceLogEntry & Pick<CorporationApply, 'processed'> & Pick<CircleOperate, 'operation'>

interface Step {
  label: string
  /** Answers nothing when the moderator thinks better of it. */
  call: (entry: LogEntry, placeId: Id) => Promise<ApiResponse | undefined>
  /** Said after success; without it the server's own words. */
  done?: string
}

/** What differs between the logs of societies and circles. */
export interface ModerationLogSettings {
  tabs: readonly { title: string; actionTypes: number[] }[]
  select: (placeId: Id, query: PageQuery & { actionTypes: number[] }) => Promise<ApiResponse<LogEntry[]>>
  /** What is set on an entry once it is lifted. */
  liftedField: 'processed' | 'operation'
  /** By the kind of entry: what lifts it, and what takes the same step again. */
  steps: Partial<Record<number, { lift: Step; repeat?: Step }>>
  /** Stands where an entry has no comment. */
  noComment: string
}

const { black, mute, hidePost, pin, excellent, hideComment } = ClubActionType

export const isAboutPost = ({ actionType }: LogEntry) => ([hidePost, pin, excellent] as number[]).includes(actionType)

/** Entries about the same thing can't say the opposite of each other. */
export const subjectOf = (entry: LogEntry) => {
  const { actionType, userId, articleId, commentId } = entry
  return [actionType, actionType === hideComment ? commentId : isAboutPost(entry) ? articleId : userId].join()
}

const commentOf = ({ commentId, articleId }: LogEntry, originId: Id, entrance: CommentEntrance) => ({
  id: commentId!,
  articleId: articleId!,
  originId,
  entrance,
})

export const societyLog: ModerationLogSettings = {
  tabs: [
    { title: '全部', actionTypes: [black, mute, hidePost, hideComment] },
    { title: '禁言', actionTypes: [mute] },
    { title: '拉黑', actionTypes: [black] },
    { title: '隐藏', actionTypes: [hidePost, hideComment] },
  ],
  select: (corporationId, query) => selectCorporationApply({ corporationId, ...query }),
  liftedField: 'processed',
  steps: {
    [black]: {
      lift: {
        label: '移出黑名单',
        call: ({ userId }, corporationId) => removeBlackListCorporationMembers({ userId, corporationId }),
        done: '移除成功',
      },
    },
    [mute]: {
      lift: {
        label: '解除禁言',
        call: ({ userId }, corporationId) => removeBanSpeakCorporationMembers({ userId, corporationId }),
        done: '解除成功',
      },
    },
    [hidePost]: {
      lift: {
        label: '取消隐藏',
        call: ({ articleId }, corporationId) =>
          articleRemoveHiddenCorporationApply({ articleId: articleId!, corporationId }),
        done: '取消成功',
      },
    },
    [pin]: {
      lift: {
        label: '取消置顶',
        call: ({ articleId }, corporationId) =>
          articleRemoveTopCorporationApply({ articleId: articleId!, corporationId }),
        done: '取消成功',
      },
    },
    [excellent]: {
      lift: {
        label: '取消精华',
        call: ({ articleId }, corporationId) =>
          articleRemoveExcellentCorporationApply({ articleId: articleId!, corporationId }),
        done: '取消成功',
      },
    },
    [hideComment]: {
      lift: {
        label: '取消隐藏',
        call: (entry, corporationId) => cancelHiddenComment({ ...commentOf(entry, corporationId, 0), corporationId }),
        done: '取消成功',
      },
    },
  },
  noComment: '---',
}

export const circleLog: ModerationLogSettings = {
  tabs: [
    { title: '全部', actionTypes: [mute, hidePost, hideComment] },
    { title: '禁言', actionTypes: [mute] },
    { title: '隐藏', actionTypes: [hidePost, hideComment] },
  ],
  select: (circleId, query) => selectCircleOperate({ circleId, ...query }),
  liftedField: 'operation',
  steps: {
    [mute]: {
      lift: {
        label: '解除禁言',
        call: ({ userId }, circleId) => removeBanSpeakCircleMembers({ userId, circleId }),
        done: '操作成功',
      },
      repeat: {
        label: '禁言',
        async call({ userId }, circleId) {
          const banType = await chooseMuteTime()
          return banType === undefined ? undefined : toBanSpeakCircleMembers({ userId, circleId, banType })
        },
      },
    },
    [hidePost]: {
      lift: {
        label: '取消隐藏',
        call: ({ articleId }, circleId) => articleRemoveHiddenCircleOperate({ articleId: articleId!, circleId }),
        done: '取消成功',
      },
      repeat: {
        label: '隐藏',
        call: ({ articleId }, circleId) => articleHiddenCircleOperate({ articleId: articleId!, circleId }),
        done: '隐藏成功',
      },
    },
    [hideComment]: {
      lift: {
        label: '取消隐藏',
        call: (entry, circleId) => cancelHiddenComment(commentOf(entry, circleId, 1)),
        done: '取消成功',
      },
      repeat: {
        label: '隐藏',
        call: (entry, circleId) => hiddenComment(commentOf(entry, circleId, 1)),
        done: '隐藏成功',
      },
    },
  },
  noComment: ' ',
}
