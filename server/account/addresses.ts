import type { ReceiveAddress } from '../../src/api/receiveAddress'
import { Refusal, table, text, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { regions } from '../world/regions'

interface AddressRow extends ReceiveAddress {
  id: number
  userId: number
}

/** Three levels of the region tree. The last one named stands for those that it has none of. */
function readRegions(codes: unknown[]) {
  let choices = regions
  let chosen = regions[0]!
  const [province, city, district] = codes.map((code) => {
    const found = choices.length ? choices.find((region) => region.code === String(code)) : chosen
    if (!found || found.code !== String(code)) throw new Refusal('请选择所在地区')
    chosen = found
    choices = found.childRegions ?? []
    return found
  })
  return {
    provinceCode: province!.code,
    provinceName: province!.name,
    cityCode: city!.code,
    cityName: city!.name,
    districtCode: district!.code,
    districtName: district!.name,
  }
}

export function readAddress(body: Record<string, unknown>) {
  const phone = text(body.phone, { name: '联系电话' })
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('请输入正确的手机号码')
  return {
    person: text(body.person, { name: '收件人姓名', most: 50 }),
    phone,
    ...readRegions([body.provinceCode, body.cityCode, body.districtCode]),
    addressDetail: text(body.addressDetail, { name: '详细地址' }),
    isDefault: Number(body.isDefault) === 1 ? 1 : 0,
  }
}

const sample: [owner: string, person: string, phone: string, regions: string, detail: string][] = [
  ['林小满', '林小满', '13800138000', '310000 310000 310000', '徐汇区漕溪北路 88 号 3 栋 1201 室'],
  ['林小满', '林小满', '13800138000', '440000 440100 440106', '体育西路 57 号 9 楼前台'],
  ['林小满', '林妈妈', '13900139000', '540000 540100 540102', '北京中路 30 号'],
  ['七七同学', '七七', '13800138015', '330000 330100 330106', '文三路 199 号 6 幢 502'],
]

export const addresses = table<AddressRow>('addresses', ({ db }) =>
  sample.map(([owner, person, phone, codes, addressDetail], place) => ({
    userId: personNamed(db, owner).id,
    person,
    phone,
    addressDetail,
    ...readRegions(codes.split(' ')),
    isDefault: sample.findIndex(([name]) => name === owner) === place ? 1 : 0,
  })),
)

export const addressesOf = (db: Db, { id }: Person) => db(addresses).filter(({ userId }) => userId === id)

/** For whatever is sent somewhere: nobody sends a parcel to an address of somebody else's. */
export function ownAddress(db: Db, user: Person, id: unknown) {
  const address = db(addresses).find(id)
  if (address?.userId !== user.id) throw new Refusal('收货地址不存在')
  return address
}

/** Sent again after a lost answer, by the user or by the phone itself, an address is still one. */
export function addAddress(db: Db, user: Person, address: ReturnType<typeof readAddress>) {
  const { isDefault, ...content } = address
  const fields = Object.keys(content) as (keyof typeof content)[]
  const known = addressesOf(db, user).find((row) => fields.every((field) => row[field] === content[field]))
  return known ? Object.assign(known, { isDefault }) : db(addresses).add({ userId: user.id, ...address })
}

/** Orders start with one address, so there is one default. */
export function keepOneDefault(db: Db, { id, userId, isDefault }: AddressRow) {
  if (!isDefault) return
  for (const other of db(addresses).filter((row) => row.userId === userId && row.id !== id)) other.isDefault = 0
}
