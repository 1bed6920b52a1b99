import type { PostageTemplate } from '../../src/api/postageTemplate'
import type { Region } from '../../src/api/region'
import { postageEntry } from '../../src/utils/codes'
import { figure, Refusal, text, whole, type Db } from '../core'
import type { Person } from '../world/people'
import { regionGroups } from '../world/regions'
import { postageTemplates, type PostageTemplateRow } from './freight'
import { listOf } from './listingForm'

const provinces = regionGroups.flatMap(({ regionDto }) => regionDto)
const recordsOf = (codes: string[]) => codes.map((code) => provinces.find((one) => one.code === code)!)

export const templateRecord = ({ id, name, rule, charges, barred }: PostageTemplateRow): PostageTemplate => ({
  id,
  name,
  rule,
  postageTemplateListDto: [
    ...charges.map((charge) => ({
      type: postageEntry.charge,
      areaList: recordsOf(charge.provinces),
      postage: charge.postage / 100,
    })),
    { type: postageEntry.barred, areaList: recordsOf(barred) },
  ],
})

const mostFreight = 9999

function readPostage(value: unknown) {
  const fen = figure(value, { name: '运费', decimals: 2, most: mostFreight })
  if (Math.abs(Number(value) * 100 - fen) > 1e-6) throw new Refusal('运费最多两位小数')
  return fen
}

/** A template as its owner wrote it. No province may cost two amounts. */
export function readTemplate(body: Record<string, unknown>) {
  const taken = new Set<string>()
  const readProvinces = (list: unknown) =>
    (listOf(list) as Partial<Region>[]).map((sent) => {
      const province = provinces.find(({ code }) => code === String(sent?.code))
      if (!province) throw new Refusal('地区不存在')
      if (taken.has(province.code)) throw new Refusal(`「${province.name}」不能重复设置`)
      taken.add(province.code)
      return province.code
    })
  const entries = (listOf(body.postageTemplateListParams) as Record<string, unknown>[]).map((entry) => ({
    isBarred: Number(entry?.type) === postageEntry.barred,
    provinces: readProvinces(entry?.areaList),
    sent: entry?.postage,
  }))
  return {
    name: text(body.name, { name: '模板名称', least: 0, most: 500 }),
    rule: whole(body.rule, { name: '运费规则', most: 1 }),
    charges: entries
      .filter(({ isBarred }) => !isBarred)
      .map((entry) => ({ provinces: entry.provinces, postage: readPostage(entry.sent) })),
    barred: entries.filter(({ isBarred }) => isBarred).flatMap((entry) => entry.provinces),
  }
}

export function ownTemplate(db: Db, user: Person, id: unknown) {
  const template = db(postageTemplates).find(id)
  if (template?.ownerId !== user.id) throw new Refusal('邮费模板不存在')
  return template
}
