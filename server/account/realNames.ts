import { randomUUID } from 'node:crypto'
import { certificateTypes, nameMistake, readCertificate, readName } from '../../src/utils/certificates'
import { realNameState } from '../../src/utils/codes'
import { Refusal, sameId, table, text, whole, type Db, type Town } from '../core'
import { dayOf } from '../core/time'
import { people, personNamed, type Person } from '../world/people'

/** Who somebody says they are. Stands apart from `people`, so that no answer can carry it; the id is the person's. */
interface RealName {
  id: number
  certifyType: number
  realName: string
  idCard: string
  /** Both sides of a certificate that people have to look at. */
  photos: string[]
  /** What a face check is known by. */
  certifyId: string
  time: number
}

/** One whose photos came in just before the server started. */
export const realNames = table<RealName>(
  'realNames',
  ({ db, now }) => [
    {
      id: personNamed(db, '白桃乌龙').id,
      certifyType: 3,
      realName: '陶白',
      idCard: 'H20010601',
      photos: ['/app/pictures/code-01.webp', '/app/pictures/code-02.webp'],
      certifyId: '',
      time: now,
    },
  ],
  { always: true },
)

const reviewTime = 2 * 60_000

const isUnderReview = (db: Db, { id, certifyStatus }: Person) =>
  certifyStatus === realNameState.interrupted && Boolean(db(realNames).find(id)?.photos.length)

/** Photos have been looked at after a while, and minors come of age: the person's record follows when it is read. */
export function settleRealName({ db, clock }: Town, person: Person) {
  const check = db(realNames).find(person.id)
  if (!check) return
  if (isUnderReview(db, person) && clock.now() - check.time >= reviewTime) approve(db, check)
  if (person.certifyStatus === realNameState.verified) person.adult = isAdult(check, clock.now())
}

export function approve(db: Db, check: RealName) {
  const person = db(people).find(check.id)!
  // Somebody else may have been quicker with the same certificate.
  if (isTaken(db, check)) return fail(person)
  person.certifyStatus = realNameState.verified
  person.isRealName = true
}

function fail(person: Person) {
  person.certifyStatus = realNameState.failed
  person.isRealName = false
}

/** One certificate, one account. Only a passed check counts: anybody can send in somebody else's number. */
const isTaken = (db: Db, { id, idCard }: Pick<RealName, 'id' | 'idCard'>) =>
  db(realNames).filter((other) => other.idCard === idCard && !sameId(other.id, id) && isVerified(db, other.id)).length >
  0

const isVerified = (db: Db, id: number) => db(people).find(id)?.certifyStatus === realNameState.verified

/** From the birthday in the number. What people looked at tells its own by its photos. */
function isAdult({ certifyType, idCard }: RealName, now: number) {
  if (certificateTypes[certifyType]!.byPhotos) return true
  const birthday = idCard.length === 15 ? `19${idCard.slice(6, 12)}` : idCard.slice(6, 14)
  const today = dayOf(now).replaceAll('-', '')
  return Number(today) - Number(birthday) >= 180000
}

interface Submission {
  user: Person
  body: Record<string, unknown>
}

/** Takes what somebody says of themselves, in place of what they said before. */
export function beginCheck({ user, body, ...town }: Town & Submission, photos: string[] = []) {
  const { db, clock } = town
  settleRealName(town, user)
  if (user.certifyStatus === realNameState.verified) throw new Refusal('您已完成实名认证，不能修改')
  refuseDuringReview(db, user)

  const realName = readName(text(body.realName, { name: '真实姓名', most: 20 }))
  const certifyType = whole(body.certifyType, { name: '证件类型', most: certificateTypes.length - 1 })
  if (Boolean(certificateTypes[certifyType]!.byPhotos) !== photos.length > 0) throw new Refusal('证件类型错误')
  const { number: idCard, mistake } = readCertificate(certifyType, text(body.idCard, { name: '证件号码', most: 30 }))
  const wrong = nameMistake(realName) || mistake
  if (wrong) throw new Refusal(wrong)
  if (isTaken(db, { id: user.id, idCard })) throw new Refusal('该证件已绑定其他账号')

  user.certifyStatus = realNameState.interrupted
  user.isRealName = photos.length > 0
  const certifyId = photos.length ? '' : randomUUID()
  return db(realNames).add({ id: user.id, certifyType, realName, idCard, photos, certifyId, time: clock.now() })
}

function refuseDuringReview(db: Db, user: Person) {
  if (isUnderReview(db, user)) throw new Refusal('认证审核中，请耐心等待')
}

/** A face check that broke off or was not passed, so that the next may start. What is settled stays. */
export function endFaceCheck(db: Db, user: Person, certifyId: unknown) {
  if (user.certifyStatus !== realNameState.interrupted) return
  refuseDuringReview(db, user)
  if (certifyId !== undefined && db(realNames).find(user.id)?.certifyId !== certifyId) throw new Refusal('认证不存在')
  fail(user)
}
