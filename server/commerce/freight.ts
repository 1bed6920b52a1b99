import type { Fen } from '../../src/utils/money'
import { Refusal, table, type Db } from '../core'
import { personNamed } from '../world/people'

/** What somebody charges for sending things, by provinces. Where none of it says anything, it costs nothing. */
export interface PostageTemplateRow {
  id: number
  ownerId: number
  name: string
  /** 0 an amount a parcel, 1 an amount a piece. */
  rule: number
  charges: { provinces: string[]; postage: Fen }[]
  /** Provinces to which nothing is sent. */
  barred: string[]
  /** The one that a leader's parcels go by. */
  isInForce: boolean
}

const [shanghai, guangdong, tibet] = ['310000', '440000', '540000']
const [jiangsu, zhejiang] = ['320000', '330000']

const samples: (Omit<PostageTemplateRow, 'id' | 'ownerId' | 'isInForce'> & { owner: string; isInForce?: true })[] = [
  {
    ...{ owner: '团长阿柚', name: '全国', rule: 0, barred: [tibet], isInForce: true },
    charges: [
      { provinces: [shanghai], postage: 810 },
      { provinces: [guangdong], postage: 1230 },
    ],
  },
  {
    ...{ owner: '团长阿柚', name: '江浙沪', rule: 0, barred: [] },
    charges: [{ provinces: [jiangsu, zhejiang, shanghai], postage: 600 }],
  },
  { owner: '团长阿柚', name: '按件', rule: 1, barred: [tibet], charges: [{ provinces: [shanghai], postage: 150 }] },
  {
    ...{ owner: '林小满', name: '江浙沪', rule: 0, barred: [tibet], isInForce: true },
    charges: [{ provinces: [jiangsu, zhejiang, shanghai], postage: 800 }],
  },
]

export const postageTemplates = table<PostageTemplateRow>('postageTemplates', ({ db }) =>
  samples.map(({ owner, isInForce = false, ...row }) => ({ ...row, isInForce, ownerId: personNamed(db, owner).id })),
)

export const templateInForce = (db: Db, ownerId: number) =>
  db(postageTemplates).filter((row) => row.ownerId === ownerId && row.isInForce)[0]

export const sendsTo = (template: PostageTemplateRow | undefined, province: string) =>
  !template?.barred.includes(province)

/** What it costs to send so many pieces to a province. */
export function freightFor(template: PostageTemplateRow | undefined, province: string, pieces: number): Fen {
  if (!sendsTo(template, province)) throw new Refusal('该地区不配送，请更换收货地址')
  const postage = template?.charges.find(({ provinces }) => provinces.includes(province))?.postage ?? 0
  return template?.rule === 1 ? postage * pieces : postage
}
