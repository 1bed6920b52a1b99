import type { GrouponForm } from '@/api/groupon'
import { settingsOf, type GroupSettings } from '@/areas/groupBuy/settings/groupSettings'
import { clampInt } from '@/utils/validate'

/** Who orders the schedule: its leader, or the members themselves by the help of friends. */
export const positionMode = { leader: 0, help: 1 } as const

/** How often friends have to help before a member rises. */
export const helpCount = (value: number | string | null | undefined) => clampInt(value, 1, 100)

export const positionOf = ({ adjustType, adjustStandard }: Pick<GrouponForm, 'adjustType' | 'adjustStandard'>) =>
  adjustType === positionMode.help
    ? { adjustType: positionMode.help, adjustStandard: helpCount(adjustStandard) }
    : { adjustType: positionMode.leader, adjustStandard: null }

/** Older records kept the position mode there. */
const outdated = { queuePositionType: undefined, queueHelpCount: undefined }

/** The settings of a record as the page starts from them. A place in the schedule is hard to give back. */
export const adjustedSettingsOf = (record: GrouponForm): GroupSettings => ({
  ...settingsOf({
    ...record,
    grouponMemberConfig: record.grouponMemberConfig ?? 1,
    preemptionType: record.preemptionType ?? 1,
  }),
  ...positionOf(record),
  type: record.type ?? 1,
  ...outdated,
})
