import { Refusal, type Db } from '../core'
import { accounts } from '../world/accounts'
import { people, type Person } from '../world/people'

export const invitedBy = (db: Db, { id }: Person) => db(accounts).filter((account) => account.invitedBy === id).length

/** Made from the account's number, so that the same person gets the same code however often they ask. */
export function inviteCodeOf(user: Person) {
  user.myInviteCode ||= `PELLU${user.id.toString(36).toUpperCase()}`
  return user.myInviteCode
}

export function acceptInvitation(db: Db, user: Person, code: string) {
  const inviter = db(people).filter(({ myInviteCode }) => myInviteCode === code.toUpperCase())[0]
  if (!inviter || inviter.id === user.id) throw new Refusal('邀请码无效')
  const account = db(accounts).find(user.id)!
  if (account.invitedBy) throw new Refusal('您已填写过邀请码')
  account.invitedBy = inviter.id
}
