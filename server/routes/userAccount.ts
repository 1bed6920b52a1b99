import { ok, refuse, Refusal, route, signedIn, text, whole } from '../core'
import { accounts } from '../world/accounts'
import { people, type Person } from '../world/people'
import { readPhone, refuseTaken, receiverOf } from './user'

// What a signed-in person changes about their own account.

route('user/updateUserInfo', signedIn, ({ user, body }) => {
  const change: Partial<Person> = {
    name: text(body.name, { name: '昵称', most: 10 }),
    personDescribe: text(body.personDescribe, { name: '简介', least: 0, most: 100 }),
    gender: whole(body.gender, { name: '性别', most: 2 }),
    birthday: text(body.birthday, { name: '生日', least: 0, most: 10 }),
    profilePictureUrl: text(body.profilePictureUrl, { name: '头像', least: 0, most: 500 }),
    backgroundPictureUrl: text(body.backgroundPictureUrl, { name: '背景图', least: 0, most: 500 }),
  }
  if (change.birthday && !/^\d{4}-\d{2}-\d{2}$/.test(String(change.birthday))) return refuse('生日格式错误')
  Object.assign(user, change)
  return ok(null, '保存成功')
})

route('user/fillInInviteCode', signedIn, ({ user, body, db }) => {
  const code = text(body.inviteCode, { name: '邀请码', most: 20 })
  const inviter = db(people).filter(({ myInviteCode }) => myInviteCode === code)[0]
  if (!inviter || inviter.id === user.id) return refuse('邀请码无效')
  return ok(null, '邀请码验证成功')
})

route('user/sendChangeInfoVerificationCode', signedIn, ({ user, db, sms }) => {
  sms.send(receiverOf(db, user))
  return ok(null, '验证码已发送')
})

route('user/validateChangeInfoCode', signedIn, ({ user, body, db, sms }) => {
  sms.use(receiverOf(db, user), body.verificationCode)
  return ok<boolean>(true)
})

route('user/updatePassword', signedIn, ({ user, body, db, sms }) => {
  const password = String(body.password ?? '')
  if (!/^\S{8,16}$/.test(password)) throw new Refusal('请输入8-16位无空格密码')
  sms.use(receiverOf(db, user), body.verificationCode)
  db(accounts).find(user.id)!.password = password
  return ok(null, '设置成功')
})

route('user/sendChangePhoneVerificationCode', signedIn, ({ body, db, sms }) => {
  const { phone, receiver } = readPhone(body)
  refuseTaken(db, phone)
  sms.send(receiver)
  return ok(null, '验证码已发送')
})

route('user/changePhone', signedIn, ({ user, body, db, sms }) => {
  const { phone, phoneCode, receiver } = readPhone(body)
  refuseTaken(db, phone)
  sms.use(receiver, body.verificationCode)
  user.phone = phone
  db(accounts).find(user.id)!.phoneCode = phoneCode
  return ok(null, '更新手机号成功')
})

/** A broken-off check counts as failed, so that the next one may start. */
route('userReal/faceVerifyFail', signedIn, ({ user }) => {
  if (user.certifyStatus !== 2) user.certifyStatus = 3
  return ok()
})
