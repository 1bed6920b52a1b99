import {
  deleteCircleMembers,
  removeBanSpeakCircleMembers,
  selectCircleMembers,
  toBanSpeakCircleMembers,
} from '@/api/circleMembers'
import {
  deleteCorporationMembers,
  removeBanSpeakCorporationMembers,
  removeBlackListCorporationMembers,
  selectCorporationMembers,
  toBanSpeakCorporationMembers,
  toBlackListCorporationMembers,
} from '@/api/corporationMembers'
import type { PlaceMember, PlaceMembersQuery } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import { confirmDialog, type DialogOptions } from '@/platform/messages'
import { getCodeLabel } from '@/utils/codeTable'
import { chooseMuteTime, confirmMuteTime, muteQuestion } from '@/utils/muteTime'
import type { Id } from '@/utils/sameId'

type Change = Partial<PlaceMember>

export interface MemberAction {
  label: string
  picture: 'Ban' | 'Block' | 'Remove'
  /** Whom it is offered for. */
  fits: (member: PlaceMember) => boolean
  /** Answers what it makes of the member; nothing when the moderator thinks better of it. */
  ask: (member: PlaceMember) => Promise<Change | undefined>
  call: (userId: Id, placeId: Id, change: Change) => Promise<ApiResponse>
  /** The member belongs to the place no more. */
  expels?: boolean
}

interface MemberTab {
  title: string
  query: PlaceMembersQuery
  actions: readonly MemberAction[]
  /** The line below the name. */
  describe?: (member: PlaceMember) => string
  /** The first five bear their rank. */
  ranked?: boolean
}

/** What differs between the members of a society and of a circle. The last tab lists those who are barred. */
export interface PlaceMembersSettings {
  select: (placeId: Id, query: PlaceMembersQuery) => Promise<ApiResponse<PlaceMember[]>>
  tabs: readonly MemberTab[]
}

const isMuted = ({ banSpeak }: PlaceMember) => Boolean(banSpeak)
const isBlack = ({ isBlack: black }: PlaceMember) => Boolean(black)
const not = (test: (member: PlaceMember) => boolean) => (member: PlaceMember) => !test(member)

/** The name stands above the question: the rows look alike, and their buttons touch. */
const asked =
  (question: string, change: Change, dialog?: DialogOptions): MemberAction['ask'] =>
  async ({ name }) =>
    (await confirmDialog(question, { title: name, ...dialog })) ? change : undefined
const askToExpel = asked('是否确认移除该成员？', {}, { danger: true })

function tabs(filter: PlaceMembersQuery, actions: readonly MemberAction[], barred: MemberTab): MemberTab[] {
  return [
    { title: '全部', query: { ...filter, orderType: 0 }, actions },
    { title: '最新加入', query: { ...filter, orderType: 1 }, actions },
    {
      title: '按活跃度',
      query: { ...filter, orderType: 2 },
      actions,
      describe: ({ activePercent }) => `活跃度: ${activePercent ?? ''}`,
      ranked: true,
    },
    barred,
  ]
}

export const societyMembers: PlaceMembersSettings = {
  select: (corporationId, query) => selectCorporationMembers({ corporationId, ...query }),
  tabs: tabs(
    { isBlack: false, banSpeak: false },
    [
      {
        label: '禁言',
        picture: 'Ban',
        fits: not(isMuted),
        async ask({ name }) {
          const banType = await confirmMuteTime(name)
          return banType === undefined ? undefined : { banSpeak: true, banType }
        },
        call: (userId, corporationId, { banType }) =>
          toBanSpeakCorporationMembers({ userId, corporationId, banType: banType! }),
      },
      {
        label: '拉黑',
        picture: 'Block',
        fits: not(isBlack),
        ask: asked('是否确认拉黑该成员？', { isBlack: true }),
        call: (userId, corporationId) => toBlackListCorporationMembers({ userId, corporationId }),
      },
      {
        label: '移除',
        picture: 'Remove',
        fits: () => true,
        ask: askToExpel,
        call: (userId, corporationId) => deleteCorporationMembers({ userId, corporationId }),
        expels: true,
      },
    ],
    {
      title: '已禁言/拉黑',
      query: { orderType: 0, isBlack: true, banSpeak: true },
      actions: [
        {
          label: '移出',
          picture: 'Remove',
          fits: isBlack,
          ask: asked('是否确认移除该成员的拉黑？', { isBlack: false }),
          call: (userId, corporationId) => removeBlackListCorporationMembers({ userId, corporationId }),
        },
        {
          label: '解除',
          picture: 'Ban',
          fits: isMuted,
          ask: asked('是否确认移除该成员的禁言？', { banSpeak: false }),
          call: (userId, corporationId) => removeBanSpeakCorporationMembers({ userId, corporationId }),
        },
      ],
    },
  ),
}

const expelFromCircle: MemberAction = {
  label: '移出',
  picture: 'Remove',
  fits: () => true,
  ask: askToExpel,
  call: (userId, circleId) => deleteCircleMembers({ userId, circleId }),
  expels: true,
}

export const circleMembers: PlaceMembersSettings = {
  select: (circleId, query) => selectCircleMembers({ circleId, ...query }),
  tabs: tabs(
    { banSpeak: false },
    [
      {
        label: '禁言',
        picture: 'Ban',
        fits: not(isMuted),
        async ask({ name }) {
          const banType = await chooseMuteTime()
          const isSure = banType !== undefined && (await confirmDialog(muteQuestion, { title: name }))
          return isSure ? { banSpeak: true, banType } : undefined
        },
        call: (userId, circleId, { banType }) => toBanSpeakCircleMembers({ userId, circleId, banType: banType! }),
      },
      expelFromCircle,
    ],
    {
      title: '已禁言',
      query: { orderType: 0, banSpeak: true },
      describe: ({ banType }) => `禁言时间: ${getCodeLabel('ClubMuteTime', banType)}`,
      actions: [
        {
          label: '解除禁言',
          picture: 'Ban',
          fits: isMuted,
          ask: asked('是否确认解除禁言该成员？', { banSpeak: false }),
          call: (userId, circleId) => removeBanSpeakCircleMembers({ userId, circleId }),
        },
        { ...expelFromCircle, fits: isBlack },
      ],
    },
  ),
}
