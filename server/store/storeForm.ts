import type { PersonalStoreSettings } from '../../src/api/personalStore'
import { storeState } from '../../src/utils/codes'
import { postageTemplates } from '../commerce/freight'
import { checkIntroduced, checkLocked, checkPayee, code, listingReaders } from '../commerce/listingForm'
import { orNone, readFields, Refusal, text, type Db, type Id, type Readers } from '../core'
import { people, type Person } from '../world/people'
import type { StoreRow } from './stores'
import { storeTypes } from './storeTypes'

/** Every field of the form has one: without it, what was typed would be dropped under "保存成功". */
const readers: Readers<StoreRow> & Required<Readers<PersonalStoreSettings>> = {
  ...listingReaders,
  name: (value) => text(value, { name: '店铺名称', least: 0, most: 100 }),
  notice: (value) => text(value, { name: '公告', least: 0, most: 1000, asTyped: true }),
  detail: (value) => text(value, { name: '图文详情', least: 0, most: 100_000, asTyped: true }),
  typeId: orNone(Number),
  shopChatGroupType: code('下单进群', 1),
  // Its ids are longer than a number can be exact.
  postageTemplate: orNone((value) => text(value, { name: '邮费模板', most: 50 }) as Id),
}

/** One form calls the pictures `shopPics`, the other `files`; the settings page knows nothing of them. */
export const readStore = (body: Record<string, unknown>) =>
  readFields({ ...body, files: body.shopPics ?? body.files }, readers)

export const isDraft = ({ status }: StoreRow) => status === storeState.draft

function checkType(db: Db, { typeId }: StoreRow) {
  if (!db(storeTypes).find(typeId)) throw new Refusal('请选择所属分类')
}

/** A store without a freight rule could not say what an order costs. */
function checkTemplate(db: Db, { postageTemplate }: StoreRow, owners: Person[]) {
  if (!postageTemplate) throw new Refusal('请选择邮费模板')
  const template = db(postageTemplates).find(postageTemplate)
  if (!owners.some(({ id }) => id === template?.ownerId)) throw new Refusal('邮费模板不存在，请重新选择')
}

/** A store that is to be seen by buyers. What is missing is told in the order of the pages that ask for it. */
export function checkComplete(db: Db, owner: Person, store: StoreRow) {
  checkIntroduced({ title: store.name, files: store.files })
  checkType(db, store)
  checkPayee(owner, store)
  checkTemplate(db, store, [owner])
}

const locked: Partial<Record<keyof StoreRow, string>> = {
  paymentType: '收款方式',
  payTypeOne: '收款码',
  payTypeTwo: '收款码',
  shopChatGroupType: '下单进群',
}

/** What has been published is changed for buyers, too, from this moment on. */
export function changePublished(db: Db, user: Person, store: StoreRow, changes: Partial<StoreRow>) {
  checkLocked(store, changes, locked)
  const changed = { ...store, ...changes }
  checkIntroduced({ title: changed.name, files: changed.files })
  checkType(db, changed)
  const isOther = String(changed.postageTemplate ?? '') !== String(store.postageTemplate ?? '')
  // An admin chooses among templates of their own.
  if (isOther) checkTemplate(db, changed, [user, db(people).find(store.ownerId)!])
}
