import { articleOrigin, memberRole } from '../../src/utils/codes'
import { ownFile, Refusal, text, whole, type Town } from '../core'
import { readDateTime } from '../core/time'
import type { ArticleRow } from './articles'
import { people, type Person } from '../world/people'
import { regions } from '../world/regions'
import { tags } from '../world/tags'
import { sizedAddress } from './pictureSize'
import { memberOf } from '../society/placeMembers'

type Written = Pick<
  ArticleRow,
  | 'title'
  | 'content'
  | 'files'
  | 'coverImgUrl'
  | 'visibleConfig'
  | 'location'
  | 'tagIds'
  | 'originType'
  | 'originId'
  | 'originRole'
  | 'noCopy'
  | 'noDownload'
  | 'noPrintScreen'
  | 'isOriginal'
  | 'interactConfig'
  | 'status'
  | 'type'
  | 'scheduled'
  | 'scheduledPut'
  | 'ipAddress'
  | 'atUserIds'
>

type Body = Record<string, unknown>

/** What the author wrote. The fields that the server adds when a post is read travel back and count for nothing. */
export function readArticle(town: Town, author: Person, body: Body): Written {
  const choice = (field: string, most: number) => whole(body[field] ?? 0, { name: field, most })
  const scheduled = choice('scheduled', 1)
  const scheduledPut = scheduled ? String(body.scheduledPut) : ''
  if (scheduled && readDateTime(scheduledPut) === undefined) throw new Refusal('发布时间格式错误')
  const visibleConfig = choice('visibleConfig', 4)
  if (![0, 3, 4].includes(visibleConfig)) throw new Refusal('可见范围错误')
  return {
    title: text(body.title, { name: '标题', least: 0, most: 25 }),
    content: text(body.content, { name: '正文', least: 0, most: 1000, asTyped: true }),
    files: fileAddresses(town, body.files, 9),
    coverImgUrl: fileAddresses(town, body.coverImgUrl ? [body.coverImgUrl] : [], 1)[0] ?? '',
    visibleConfig,
    location: text(body.location, { name: '地点', least: 0 }),
    tagIds: idsOf(body.tagIds, '标签', 5).filter((id) => town.db(tags).find(id)),
    ...readOrigin(town, author, body),
    noCopy: choice('noCopy', 1),
    noDownload: choice('noDownload', 1),
    noPrintScreen: choice('noPrintScreen', 1),
    isOriginal: choice('isOriginal', 1),
    interactConfig: choice('interactConfig', 99),
    status: choice('status', 99),
    type: choice('type', 99),
    scheduled,
    scheduledPut,
    ipAddress: placeName(body.ipAddress) || String(author.ipAddress),
    atUserIds: idsOf(body.atUserIds, '提到的好友', 50).filter((id) => town.db(people).find(id)),
  }
}

/** Addresses, sent plainly or as the records in which they were read. */
export function fileAddresses(town: Town, value: unknown, most: number) {
  const list = Array.isArray(value) ? value : []
  if (list.length > most) throw new Refusal(`最多上传${most}个文件`)
  return list.map((file: unknown) => {
    const address = (file as { filePath?: unknown } | null)?.filePath ?? file
    return sizedAddress(town, ownFile(address, { name: '文件地址' }))
  })
}

export function idsOf(value: unknown, name: string, most: number) {
  const ids = new Set((Array.isArray(value) ? value : []).map((id) => whole(id, { name })))
  if (ids.size > most) throw new Refusal(`${name}最多${most}个`)
  return [...ids]
}

function readOrigin(town: Town, author: Person, body: Body) {
  const originType = whole(body.originType ?? 0, { name: '来源', most: 3 })
  const hasOrigin = originType !== articleOrigin.feed && body.originId !== undefined && body.originId !== null
  const originId = hasOrigin ? whole(body.originId, { name: '来源' }) : null
  const member = memberOf(town, { originType, originId }, author.id)
  return { originType, originId, originRole: member?.role ?? memberRole.member }
}

/** The composer sends a region's code, or the name that came with the record. */
function placeName(value: unknown) {
  const place = text(value, { name: '地区', least: 0, most: 30 })
  if (!/^\d+$/.test(place)) return place
  const province = regions.find(({ code }) => code.slice(0, 2) === place.slice(0, 2))
  const city = province?.childRegions?.find(({ code }) => code === place)
  return (city ?? province)?.name ?? ''
}
