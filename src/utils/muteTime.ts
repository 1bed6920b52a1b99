import { askDialog, chooseAction } from '@/platform/messages'
import { codeTable } from './codeTable'

/** How long somebody shall be silent, a value of `ClubMuteTime`; nothing when the moderator thinks better of it. */
export async function chooseMuteTime(): Promise<number | undefined> {
  const times = codeTable.ClubMuteTime
  return times[(await chooseAction({ items: times.map(({ label }) => label) })) ?? -1]?.value
}

export const muteQuestion = '是否确认禁言该成员？'

/** The same with a question after it. Whoever answers that with no is back at the choice. `title`: whom it is about. */
export async function confirmMuteTime(title?: string): Promise<number | undefined> {
  const time = await chooseMuteTime()
  if (time === undefined) return undefined
  const { confirm, dismissed } = await askDialog({ title, text: muteQuestion })
  if (confirm) return time
  return dismissed ? undefined : confirmMuteTime(title)
}
