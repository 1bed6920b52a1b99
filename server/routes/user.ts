import type { LoginTokens } from '../../src/api/signIn'
import type { OtherUser, UserRow } from '../../src/api/user'
import type { UserInfo } from '../../src/stores/session'
import {
  anyone,
  ok,
  ownFile,
  page,
  refuse,
  Refusal,
  route,
  sameId,
  signedIn,
  signedInAnyAccount,
  text,
  TokenRefused,
  whole,
  lookingFor,
  type Call,
  type Db,
  type Id,
} from '../core'
import { giveawaysNow } from '../account/giveaways'
import { settleRealName } from '../account/realNames'
import { settleMentions } from '../posts/notices'
import { tellTurns } from '../stall/tell'
import { praiseFor } from '../posts/praise'
import { acceptInvitation, inviteCodeOf } from '../account/invitations'
import { accounts, addPerson, personByPhone } from '../world/accounts'
import { people, type Person } from '../world/people'
import { readPhone, receiverOf, refuseTaken, setPhone } from '../world/phoneNumbers'
import { followedBy, followersOf, follows, hasBlocked } from '../world/relations'

// Signing in

route('user/sendVerificationCode', anyone, ({ body, sms }) => {
  sms.send('登录', readPhone(body).receiver)
  return ok(null, '验证码已发送')
})

route('user/phoneLogin', anyone, ({ body, db, sms, sessions }) => {
  const { phone, phoneCode, receiver } = readPhone(body)
  sms.use('登录', receiver, body.verificationCode)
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

route('user/userOnlineHeartbeat', signedInAnyAccount, (call) => {
  giveawaysNow(call)
  settleMentions(call)
  tellTurns(call)
  return ok()
})

// Binding a phone

/** Only an account without a number takes one so: to replace it, somebody has to prove that the old one is theirs. */
function readFirstPhone({ user, body, db }: Call<string, typeof signedInAnyAccount>) {
  const asked = readPhone(body)
  const isBound = personByPhone(db, asked.phone, asked.phoneCode) === user
  if (user.phone && !isBound) throw new Refusal('账号已绑定手机号，请到账号与安全中更换')
  refuseTaken(db, user, asked)
  return { asked, isBound }
}

route('user/sendBindPhoneVerificationCode', signedInAnyAccount, (call) => {
  call.sms.send('绑定手机号', readFirstPhone(call).asked.receiver)
  return ok(null, '验证码已发送')
})

route('user/bindPhone', signedInAnyAccount, (call) => {
  const { user, body, db, sms, sessions, session } = call
  const { asked, isBound } = readFirstPhone(call)
  // The first answer was lost, and its code is spent. The phone still has its tokens; without a code there are no others.
  if (isBound) return ok<LoginTokens>({}, '绑定成功')
  sms.use('绑定手机号', asked.receiver, body.verificationCode)
  setPhone(db, user, asked)
  return ok<LoginTokens>(sessions.issue(session), '绑定成功')
})

// Records

const countersOf = (db: Db, { id }: Person) => ({
  attentionCount: followedBy(db, id).length,
  fansCount: followersOf(db, id).length,
  likeAndCollectCount: praiseFor(db, id),
})

const relationsTo = (db: Db, viewer: Id | undefined, id: Id) => ({
  operateAttention: follows(db, viewer, id),
  operateBlack: hasBlocked(db, viewer, id),
})

route('user/getUserInfo', signedInAnyAccount, (call) => {
  const { user, db } = call
  settleRealName(call, user)
  return ok<UserInfo>({ ...user, ...countersOf(db, user) })
})

route('user/getOtherUserInfo/:id', anyone, ({ user, params, db }) => {
  const person = db(people).find(params.id)
  if (!person) return refuse('用户不存在')
  const { id, name, profilePictureUrl, backgroundPictureUrl, personDescribe, gender, ipAddress } = person
  return ok<OtherUser>({
    id,
    name,
    profilePictureUrl,
    backgroundPictureUrl,
    personDescribe,
    gender,
    ipAddress,
    ...countersOf(db, person),
    ...relationsTo(db, user?.id, person.id),
    userBlack: hasBlocked(db, person.id, user?.id),
  })
})

route('user/selectUsersByKeywords', signedIn, ({ user, body, db }) => {
  const isWanted = lookingFor(body.keywords)
  const found = db(people).filter(({ id, name }) => !sameId(id, user.id) && isWanted(name))
  return ok<UserRow[]>(
    page(found, body).map(({ id, name, profilePictureUrl }) => ({
      id,
      name,
      profilePictureUrl,
      ...relationsTo(db, user.id, id),
    })),
  )
})

// Changing one's own account

route('user/updateUserInfo', signedIn, ({ user, body }) => {
  const change: Partial<Person> = {
    name: text(body.name, { name: '昵称', most: 10 }),
    personDescribe: text(body.personDescribe, { name: '简介', least: 0, most: 100 }),
    gender: whole(body.gender, { name: '性别', most: 2 }),
    birthday: text(body.birthday, { name: '生日', least: 0, most: 10 }),
    profilePictureUrl: ownFile(body.profilePictureUrl, { name: '头像', least: 0 }),
    backgroundPictureUrl: ownFile(body.backgroundPictureUrl, { name: '背景图', least: 0 }),
  }
  if (change.birthday && !/^\d{4}-\d{2}-\d{2}$/.test(String(change.birthday))) return refuse('生日格式错误')
  Object.assign(user, change)
  return ok(null, '保存成功')
})

route('user/generateInviteCode', signedIn, ({ user }) => ok<string>(inviteCodeOf(user)))

route('user/fillInInviteCode', signedIn, ({ user, body, db }) => {
  acceptInvitation(db, user, text(body.inviteCode, { name: '邀请码', most: 20 }))
  return ok(null, '邀请码验证成功')
})

route('user/sendChangeInfoVerificationCode', signedIn, ({ user, db, sms }) => {
  sms.send('身份验证', receiverOf(db, user))
  return ok(null, '验证码已发送')
})

const proofTime = 10 * 60_000

route('user/validateChangeInfoCode', signedIn, ({ user, session, body, db, sms, clock }) => {
  sms.use('身份验证', receiverOf(db, user), body.verificationCode)
  session.provedUntil = clock.now() + proofTime
  return ok<boolean>(true)
})

// Whoever came in by the old password or number is out, on every phone.

route('user/updatePassword', signedIn, ({ user, body, db, sms, sessions }) => {
  const password = String(body.password ?? '')
  if (!/^\S{8,16}$/.test(password)) throw new Refusal('请输入8-16位无空格密码')
  sms.use('身份验证', receiverOf(db, user), body.verificationCode)
  db(accounts).find(user.id)!.password = password
  sessions.signOutEverywhere(user.id)
  return ok(null, '设置成功')
})

route('user/sendChangePhoneVerificationCode', signedIn, ({ user, body, db, sms }) => {
  const asked = readPhone(body)
  refuseTaken(db, user, asked)
  sms.send('更换手机号', asked.receiver)
  return ok(null, '验证码已发送')
})

route('user/changePhone', signedIn, ({ user, session, body, db, sms, clock, sessions }) => {
  if ((session.provedUntil ?? 0) < clock.now()) return refuse('身份验证已过期，请返回重新验证')
  const asked = readPhone(body)
  refuseTaken(db, user, asked)
  sms.use('更换手机号', asked.receiver, body.verificationCode)
  setPhone(db, user, asked)
  sessions.signOutEverywhere(user.id)
  return ok(null, '更新手机号成功')
})
