import type { Payee } from '../../src/api/payee'
import { collection, realNameState } from '../../src/utils/codes'
import { settleRealName } from '../account/realNames'
import { orNone, ownFile, Refusal, text, whole, type Readers } from '../core'
import type { Listing } from '../world/listings'
import type { Caller, Person } from '../world/people'

export const listOf = (value: unknown) => (Array.isArray(value) ? value : [])

export const code = (name: string, most: number) => (value: unknown) => whole(Number(value), { name, most })
export const codeOrNone = (name: string, most: number, least = 0) =>
  orNone((value) => whole(Number(value), { name, least, most }))

const payCode = orNone((value) => ownFile(value, { name: '收款码' }))

/** How group-buys, stalls and stores introduce themselves, and who collects their money. */
export const listingReaders = {
  files: (value) => {
    const files = listOf(value).map((file) => ownFile(file, { name: '图片' }))
    if (files.length > 9) throw new Refusal('最多上传9张图片')
    return files
  },
  tagIds: (value) => {
    if (listOf(value).length > 5) throw new Refusal('标签最多选择 5 个')
    return listOf(value).map(Number)
  },
  notice: (value) => text(value, { name: '公告', least: 0, most: 2000, asTyped: true }),
  paymentType: codeOrNone('收款方式', 1),
  payTypeOne: payCode,
  payTypeTwo: payCode,
} satisfies Readers<Listing & Payee & { notice: string }>

export function checkVerified({ user, ...town }: Caller) {
  settleRealName(town, user)
  if (user.certifyStatus !== realNameState.verified) throw new Refusal('请先完成实名认证')
}

export function checkIntroduced({ title, files }: { title?: string; files?: string[] }) {
  if (!title) throw new Refusal('请填写标题')
  if (!files?.length) throw new Refusal('请上传至少一张图片')
}

/** Nothing is sold before it is clear who gets the money. */
export function checkPayee(owner: Person, { paymentType, payTypeOne, payTypeTwo }: Payee) {
  if (paymentType === undefined || paymentType === null) throw new Refusal('请选择收款方式')
  if (paymentType !== collection.ownCodes) return
  if (!owner.adult) throw new Refusal('未成年人不能使用个人收款')
  if (!payTypeOne && !payTypeTwo) throw new Refusal('请至少上传一张收款码')
}

/**
 * Says no to a change that would not hold, instead of dropping it under "保存成功". The record names the fields that buyers
 * count on since it was published, and how a refusal calls them.
 */
export function checkLocked<Row extends object>(
  row: Row,
  changes: Partial<Row>,
  locked: Partial<Record<keyof Row, string>>,
) {
  const fields = Object.keys(locked) as (keyof Row)[]
  const field = fields.find((one) => one in changes && (changes[one] ?? null) !== (row[one] ?? null))
  if (field) throw new Refusal(`发布后不允许修改${locked[field]}`)
}
