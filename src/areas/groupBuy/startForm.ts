import { createGroupon, draftGroupon, selectDraftDataGroupon, updateGroupon, type GrouponForm } from '@/api/groupon'
import { listingMistake } from '@/commerce/listings/listingMistake'
import type { ListingFormSettings } from '@/commerce/listings/useListingForm'
import { readMoment } from '@/utils/serverTime'
import { introductionOf, readGrouponForm, withTagIds } from './grouponForm'

type StartForm = Required<Pick<GrouponForm, 'type' | 'title' | 'files' | 'tags' | 'notice' | 'detail'>> &
  Pick<GrouponForm, 'startTime' | 'endTime'>

function mistake(form: StartForm) {
  const { startTime, endTime } = form
  const incomplete = listingMistake(form)
  const now = Date.now()
  const opens = readMoment(startTime)?.getTime()
  const closes = readMoment(endTime)?.getTime()
  if (incomplete) return incomplete
  if (opens && opens < now) return '发布时间早于当前时间，请重新修改'
  if (opens && closes && closes <= opens) return '结束日期必须晚于开始日期，请重新修改'
  if (closes && !opens) return '请填写开始日期'
  return closes && closes < now ? '结束日期早于当前时间，请重新修改' : ''
}

/** The first page of a group-buy; `type` is that of a new one. */
export const startFormSettings = (type = '0'): ListingFormSettings<StartForm> => ({
  pick: (record) => ({ type: record.type ?? Number(type), ...introductionOf(record) }),
  read: readGrouponForm,
  create: (form) => createGroupon(withTagIds(form)),
  update: (record) => updateGroupon(withTagIds(record)),
  draft: (record) => draftGroupon(withTagIds(record)),
  selectDrafts: selectDraftDataGroupon,
  mistake,
})
