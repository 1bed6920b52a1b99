import { GroupAdminPermission, memberRole, storeRole } from '../../src/utils/codes'
import { noRight } from '../commerce/catalogue'
import { staffOf, type Admin } from '../commerce/staff'
import { Refusal, table, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { isDraft } from './storeForm'
import { storeNamed, stores, type StoreRow } from './stores'

interface StoreAdminRow extends Admin {
  id: number
  storeId: number
}

const { settings, goods, orders } = GroupAdminPermission

/** Whoever looks after a store's goods looks after its texts, too. */
export const rightsFor = ({ goodsManager, orderManager }: { goodsManager: boolean; orderManager: boolean }) => [
  ...(goodsManager ? [settings, goods] : []),
  ...(orderManager ? [orders] : []),
]

const forGoods = rightsFor({ goodsManager: true, orderManager: false })
const forOrders = rightsFor({ goodsManager: false, orderManager: true })

const team = { 小明明: forGoods, 小鹿: forOrders, 阿圆: [...forGoods, ...forOrders] }
const admins: Record<string, Record<string, number[]>> = {
  小满的谷子铺: team,
  云朵杂货铺: team,
  松饼徽章屋: { 林小满: forGoods },
}

export const storeAdmins = table<StoreAdminRow>('storeAdmins', ({ db }) =>
  Object.entries(admins).flatMap(([name, people]) =>
    Object.entries(people).map(([person, auths]) => ({
      storeId: storeNamed(db, name).id,
      userId: personNamed(db, person).id,
      auths,
    })),
  ),
)

export const adminsOf = (db: Db, storeId: number) => db(storeAdmins).filter((row) => row.storeId === storeId)

export const {
  find: findStore,
  roleIn,
  has: hasRight,
  sellersOf,
  shopFor: storeFor,
  shopToEdit: storeToEdit,
  newAdmin,
} = staffOf<StoreRow>({
  shops: stores,
  adminsOf,
  isDraft,
  missing: '店铺不存在',
  owner: '店长',
  tooMany: '管理员已达上限',
})

/** A value of `storeRole`. An admin to whom nothing was given is a buyer like any other. */
export function storeRoleOf(db: Db, store: StoreRow, user: Person | undefined) {
  const { role, auths } = roleIn(db, store, user)
  if (role === memberRole.owner) return storeRole.owner
  const [forGoods, forOrders] = [goods, orders].map((right) => auths.some((one) => one === right))
  if (forGoods) return forOrders ? storeRole.admin : storeRole.goodsAdmin
  return forOrders ? storeRole.orderAdmin : storeRole.buyer
}

/** A store that the caller helps to run, with whatever rights. */
export function helpedStore({ db, user }: { db: Db; user: Person }, id: unknown) {
  const store = findStore(db, id)
  if (storeRoleOf(db, store, user) === storeRole.buyer) throw new Refusal(noRight)
  return store
}
