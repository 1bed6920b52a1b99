import { GroupAdminPermission, memberRole } from '../../src/utils/codes'
import { Refusal, whole, type Db } from '../core'
import type { Table } from '../core/table'
import { people, type Person } from '../world/people'
import { hasBlocked } from '../world/relations'
import { noRight, type SignedInCall } from './catalogue'

/** Somebody who helps to run a shop, and what they may do there: values of `GroupAdminPermission`. */
export interface Admin {
  userId: number
  auths: number[]
}

interface StaffSettings<Shop> {
  shops: Table<Shop & { id: number }>
  adminsOf: (db: Db, shopId: number) => Admin[]
  isDraft: (shop: Shop) => boolean
  /** What is said where there is no such shop, how its owner is called, and what a fourth admin is told. */
  missing: string
  owner: string
  tooMany: string
}

const everyRight = Object.values(GroupAdminPermission)
const mostAdmins = 3

const rightsIn = (sent: unknown) =>
  (Array.isArray(sent) ? sent : []).map((right) => whole(right, { name: '权限', most: 2 }))

/** Who may do what in one kind of shop. */
export function staffOf<Shop extends { id: number; ownerId: number }>(settings: StaffSettings<Shop>) {
  const { shops, adminsOf, isDraft, missing, owner, tooMany } = settings

  function find(db: Db, id: unknown) {
    const shop = db(shops).find(id)
    if (!shop) throw new Refusal(missing)
    return shop
  }

  /** What somebody is to a shop, and what they may do there. */
  function roleIn(db: Db, shop: Shop, user: Person | undefined) {
    if (shop.ownerId === user?.id) return { role: memberRole.owner, auths: everyRight }
    const admin = adminsOf(db, shop.id).find(({ userId }) => userId === user?.id)
    return admin ? { role: memberRole.helper, auths: admin.auths } : { role: memberRole.member, auths: [] }
  }

  const has = (db: Db, shop: Shop, user: Person | undefined, right: number) =>
    roleIn(db, shop, user).auths.some((one) => one === right)

  /** Whoever looks after its orders: its owner first. */
  const sellersOf = (db: Db, shopId: number) => [
    find(db, shopId).ownerId,
    ...adminsOf(db, shopId)
      .filter(({ auths }) => auths.includes(GroupAdminPermission.orders))
      .map(({ userId }) => userId),
  ]

  /** A shop that the caller may change in this way; without a right to name, only its owner may. */
  function shopFor({ db, user }: { db: Db; user: Person }, id: unknown, right?: number) {
    const shop = find(db, id)
    const may = right === undefined ? shop.ownerId === user.id : has(db, shop, user, right)
    if (!may) throw new Refusal(noRight)
    return shop
  }

  /** A shop that the caller may describe and set up. Who collects its money is settled in the draft: by its owner alone. */
  const shopToEdit = (caller: { db: Db; user: Person }, id: unknown) =>
    shopFor(caller, id, isDraft(find(caller.db, id)) ? undefined : GroupAdminPermission.settings)

  /** A shop that the caller helps to run, with whatever rights: figures are for all of them. */
  function helpedBy({ db, user }: { db: Db; user: Person }, id: unknown) {
    const shop = find(db, id)
    if (roleIn(db, shop, user).role === memberRole.member) throw new Refusal(noRight)
    return shop
  }

  /** Somebody to whom the caller wants to give rights. */
  function newAdmin({ db, body, user }: SignedInCall, shop: Shop, auths = rightsIn(body.auths)): Admin {
    const person = db(people).find(body.userId)
    const admins = adminsOf(db, shop.id)
    if (!person) throw new Refusal('用户不存在')
    // Helpers are in the shop's chat, where whom they have blocked could write to them.
    if (hasBlocked(db, person.id, user.id)) throw new Refusal('由于对方设置，无法添加')
    if (person.id === shop.ownerId) throw new Refusal(`${owner}已有权限，无需添加`)
    if (admins.some(({ userId }) => userId === person.id)) throw new Refusal('请勿重复添加')
    if (admins.length >= mostAdmins) throw new Refusal(tooMany)
    // Nobody hands out a right that they lack.
    if (!auths.every((right) => has(db, shop, user, right))) throw new Refusal(noRight)
    return { userId: person.id, auths }
  }

  return { find, roleIn, has, sellersOf, shopFor, shopToEdit, helpedBy, newAdmin }
}
