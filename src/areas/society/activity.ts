import type { Activity } from '@/api/activity'
import { publisher } from '@/utils/codes'
import { formatDate } from '@/utils/validate'

/** When people meet; of a row that doesn't say when it starts, when it was announced. */
export const activityDays = (activity: Activity, dash: string) =>
  [activity.startTime || activity.createTime, activity.endTime].map(formatDate).join(dash)

export const publisherLabels: Partial<Record<number, string>> = {
  [publisher.official]: '官方',
  [publisher.society]: '社长',
}
