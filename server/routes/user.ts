import type { LoginTokens } from '../../src/api/signIn'
import type { OtherUser, UserRow } from '../../src/api/user'
import type { UserInfo } from '../../src/stores/session'
import {
  anyone,
  ok,
  page,
  refuse,
  Refusal,
  route,
  sameId,
  signedIn,
  signedInAnyAccount,
  text,
  TokenRefused,
  type Db,
  type Id,
} from '../core'
import { accounts, addPerson, personByPhone } from '../world/accounts'
import { people, type Person } from '../world/people'
import { followedBy, followersOf, follows, hasBlocked } from '../world/relations'

const numberRules: Record<string, RegExp> = {
  86: /^1[3-9]\d{9}$/,
  852: /^[4-9]\d{7}$/,
  853: /^6\d{7}$/,
  886: /^0?9\d{8}$/,
}

/** Where a text message for a number goes. */
const receiverFor = (phone: string, phoneCode: string) => (phoneCode === '86' ? phone : phoneCode + phone)

export const receiverOf = (db: Db, { id, phone }: Person) =>
  receiverFor(phone, db(accounts).find(id)?.phoneCode ?? '86')

export function readPhone({ phone, phoneCode = '86' }: Record<string, unknown>) {
  const code = String(phoneCode)
  const number = String(phone ?? '')
  if (!numberRules[code]?.test(number)) throw new Refusal('手机号格式错误')
  return { phone: number, phoneCode: code, receiver: receiverFor(number, code) }
}

// Signing in

route('user/sendVerificationCode', anyone, ({ body, sms }) => {
  sms.send(readPhone(body).receiver)
  return ok(null, '验证码已发送')
})

route('user/phoneLogin', anyone, ({ body, db, sms, sessions }) => {
  const { phone, phoneCode, receiver } = readPhone(body)
  sms.use(receiver, body.verificationCode)
  const person = personByPhone(db, phone, phoneCode) ?? addPerson(db, { phone, phoneCode })
  return ok<LoginTokens>(sessions.signIn(person.id), '登录成功')
})

route('user/userLogin', anyone, ({ body, db, sessions }) => {
  const { phone, phoneCode } = readPhone(body)
  const person = personByPhone(db, phone, phoneCode)
  const password = person && db(accounts).find(person.id)?.password
  // One sentence for both, so that nobody learns which numbers have an account.
  if (!person || !password || password !== body.password) return refuse('手机号或密码错误')
  return ok<LoginTokens>(sessions.signIn(person.id), '登录成功')
})

/** The carrier's token stands for the phone's own number: here it ends in one, or means the first sample person. */
route('user/oneKeyLogin', anyone, ({ body, db, sessions }) => {
  const token = text(body.accessToken, { name: '登录凭证', most: 2000 })
  if (token.includes('invalid')) return refuse('一键登录失败，请使用手机号登录')
  const phone = /1[3-9]\d{9}$/.exec(token)?.[0] ?? '13800138000'
  const person = personByPhone(db, phone) ?? addPerson(db, { phone })
  return ok<LoginTokens>(sessions.signIn(person.id), '登录成功')
})

route('user/wxOneKeyLogin', anyone, ({ body, db, sessions }) => {
  const wxOpenId = text(body.openId, { name: '微信授权信息' })
  text(body.accessToken, { name: '微信授权信息', most: 2000 })
  const known = db(accounts).filter((account) => account.wxOpenId === wxOpenId)[0]
  return ok<LoginTokens>(sessions.signIn((known ?? addPerson(db, { wxOpenId })).id), '登录成功')
})

route('user/refreshToken', anyone, ({ body, sessions }) => {
  const tokens = sessions.renew(String(body.refreshToken))
  if (!tokens) throw new TokenRefused()
  return ok<LoginTokens>(tokens)
})

route('user/logout', anyone, ({ body, sessions }) => {
  sessions.signOut(String(body.accessToken), String(body.refreshToken))
  return ok(null, '已退出登录')
})

route('user/userOnlineHeartbeat', signedInAnyAccount, () => ok())

// Binding a phone

route('user/sendBindPhoneVerificationCode', signedInAnyAccount, ({ body, db, sms }) => {
  const { phone, receiver } = readPhone(body)
  refuseTaken(db, phone)
  sms.send(receiver)
  return ok(null, '验证码已发送')
})

route('user/bindPhone', signedInAnyAccount, ({ user, body, db, sms, sessions }) => {
  const { phone, receiver } = readPhone(body)
  refuseTaken(db, phone)
  sms.use(receiver, body.verificationCode)
  user.phone = phone
  return ok<LoginTokens>(sessions.signIn(user.id), '绑定成功')
})

export function refuseTaken(db: Db, phone: string) {
  if (personByPhone(db, phone)) throw new Refusal('该手机号已绑定其他账号')
}

// Records

const withCounters = (db: Db, person: Person) => ({
  ...person,
  attentionCount: followedBy(db, person.id).length,
  fansCount: followersOf(db, person.id).length,
})

const relationsTo = (db: Db, viewer: Id, id: Id) => ({
  operateAttention: follows(db, viewer, id),
  operateBlack: hasBlocked(db, viewer, id),
})

route('user/getUserInfo', signedInAnyAccount, ({ user, db }) => ok<UserInfo>(withCounters(db, user)))

route('user/getOtherUserInfo/:id', signedIn, ({ user, params, db }) => {
  const person = db(people).find(params.id)
  if (!person) return refuse('用户不存在')
  const {
    phone: _phone,
    myInviteCode: _code,
    birthday: _birthday,
    adult: _adult,
    ...visible
  } = withCounters(db, person)
  return ok<OtherUser>({
    ...visible,
    ...relationsTo(db, user.id, person.id),
    userBlack: hasBlocked(db, person.id, user.id),
  })
})

route('user/selectUsersByKeywords', signedIn, ({ user, body, db }) => {
  const keywords = String(body.keywords ?? '')
    .trim()
    .toLowerCase()
  const found = db(people).filter(({ id, name }) => !sameId(id, user.id) && name.toLowerCase().includes(keywords))
  return ok<UserRow[]>(
    page(found, body).map(({ id, name, profilePictureUrl }) => ({
      id,
      name,
      profilePictureUrl,
      ...relationsTo(db, user.id, id),
    })),
  )
})
