import { postageRule } from '../../src/utils/codes'
import { toFen, type Fen } from '../../src/utils/money'
import { Refusal, table, type Db, type Id } from '../core'
import { personNamed } from '../world/people'
import { regions } from '../world/regions'

/** What somebody charges for sending things, by provinces. Where none of it says anything, it costs nothing. */
export interface PostageTemplateRow {
  id: Id
  ownerId: number
  name: string
  /** A value of `postageRule`. */
  rule: number
  /** Provinces by their codes. */
  charges: { provinces: string[]; postage: Fen }[]
  /** Provinces to which nothing is sent. */
  barred: string[]
}

interface SampleTemplate {
  id?: Id
  name: string
  rule?: number
  /** Yuan, and the names of provinces as they begin. */
  charges: Record<string, string>
  barred?: string
}

const wholeCountry: SampleTemplate = { name: '全国', charges: { 上海: '8.10', 广东: '12.30' }, barred: '西藏' }
const near = '江苏 浙江 上海'

/** The first one is in force. */
const samples: Record<string, SampleTemplate[]> = {
  团长阿柚: [
    wholeCountry,
    { name: '江浙沪', charges: { [near]: '8' }, barred: '台湾 香港 澳门' },
    { name: '按件', rule: postageRule.piece, charges: { '北京 天津': '2.5', 上海: '0' } },
  ],
  // Ids that real servers give: as numbers they would lose their last digits.
  林小满: [
    { id: '1934567890123456789', name: '江浙沪', charges: { [near]: '8' }, barred: '西藏' },
    { name: '按件', rule: postageRule.piece, charges: { '北京 天津 河北': '2.5' } },
  ],
  云朵贩卖机: [wholeCountry],
  小熊掌柜: [{ name: '按件', rule: postageRule.piece, charges: { [near]: '6' } }],
}

/** Whoever else has a store sends things as most do. */
const shopkeepers =
  '蓝莓松饼 雾里看画 今天也要吃谷 山茶花开了 星野咕咕 南瓜不是瓜 糯米团子 机械猫修理铺 海盐芝士 月见草 木木不困'
const templatesByOwner = () => [
  ...Object.entries(samples),
  ...shopkeepers.split(' ').map((name): [string, SampleTemplate[]] => [name, [wholeCountry]]),
]

const codesOf = (names = '') =>
  names
    .split(' ')
    .filter(Boolean)
    .map((start) => regions.find(({ name }) => name.startsWith(start))!.code)

export const postageTemplates = table<PostageTemplateRow>('postageTemplates', ({ db }) =>
  templatesByOwner().flatMap(([owner, templates]) =>
    templates.map(({ id, name, rule = postageRule.parcel, charges, barred }) => ({
      id,
      name,
      rule,
      ownerId: personNamed(db, owner).id,
      barred: codesOf(barred),
      charges: Object.entries(charges).map(([names, yuan]) => ({ provinces: codesOf(names), postage: toFen(yuan) })),
    })),
  ),
)

/** The template that a leader's parcels go by: one a leader, or none. */
interface FreightChoiceRow {
  id: number
  ownerId: number
  templateId: Id
}

export const freightChoices = table<FreightChoiceRow>('freightChoices', ({ db }) =>
  ['团长阿柚', '林小满'].map((name) => {
    const ownerId = personNamed(db, name).id
    return { ownerId, templateId: templatesOf(db, ownerId)[0]!.id }
  }),
)

export const templatesOf = (db: Db, ownerId: number) => db(postageTemplates).filter((row) => row.ownerId === ownerId)
export const choiceOf = (db: Db, ownerId: number) => db(freightChoices).filter((row) => row.ownerId === ownerId)[0]
export const templateInForce = (db: Db, ownerId: number) => db(postageTemplates).find(choiceOf(db, ownerId)?.templateId)

export const sendsTo = (template: PostageTemplateRow | undefined, province: string) =>
  !template?.barred.includes(province)

/** What it costs to send so many pieces to a province; those that are sent free of charge are none. */
export function freightFor(template: PostageTemplateRow | undefined, province: string, pieces: number): Fen {
  if (!sendsTo(template, province)) throw new Refusal('该地区不配送，请更换收货地址')
  if (!pieces) return 0
  const postage = template?.charges.find(({ provinces }) => provinces.includes(province))?.postage ?? 0
  return template?.rule === postageRule.piece ? postage * pieces : postage
}
