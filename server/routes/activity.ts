import type { Activity } from '../../src/api/activity'
import type { ActivityParticipator } from '../../src/api/activityParticipator'
import { placeReview, publisher } from '../../src/utils/codes'
import {
  anyone,
  ok,
  page,
  refuse,
  Refusal,
  route,
  sameId,
  signedIn,
  text,
  type Call,
  type Id,
  type Town,
} from '../core'
import { dateTime, dayOf, readDateTime } from '../core/time'
import { fileAddresses, idsOf } from '../posts/readArticle'
import { activities, activityParticipators, type ActivityRow } from '../society/activities'
import { isMuted } from '../society/members'
import { findPlace, society } from '../society/placeKinds'
import { membershipOf, societies } from '../society/societies'
import { people, type Person } from '../world/people'
import { follows } from '../world/relations'
import { tagsOf } from '../world/tags'

const newest = 0
const mostPopular = 1

const guestsOf = ({ db }: Pick<Town, 'db'>, id: number) =>
  db(activityParticipators).filter(({ activityId }) => activityId === id)

function record(town: Town, row: ActivityRow, reader: Person | undefined): Activity {
  const { db } = town
  const author = db(people).find(row.userId)
  const guests = guestsOf(town, row.id)
  return {
    id: row.id,
    title: row.title,
    content: row.content,
    coverImgUrl: row.files[0] ?? '',
    tagDtos: tagsOf(db, row.tagIds),
    startTime: row.startTime ? dateTime(row.startTime) : '',
    endTime: row.endTime ? dateTime(row.endTime) : '',
    location: row.location,
    maxParticipant: row.maxParticipant,
    atUsers: row.atUserIds.map((userId) => ({ userId, userName: db(people).find(userId)?.name ?? '' })),
    createTime: dateTime(row.time),
    type: row.type,
    userName: author?.name ?? '',
    profilePicturePrl: author?.profilePictureUrl ?? '',
    corporationName: db(societies).find(row.societyId)?.name,
    participator: guests.length,
    participated: guests.some(({ userId }) => userId === reader?.id),
  }
}

route('activity/select', anyone, (call) => {
  const { db, body, user } = call
  const rows = db(activities).filter(
    (row) => !row.isDraft && (body.type === undefined || body.type === null || row.type === Number(body.type)),
  )
  const order = body.ordertype ?? newest
  rows.sort((a, b) => b.time - a.time)
  if (Number(order) === mostPopular) rows.sort((a, b) => guestsOf(call, b.id).length - guestsOf(call, a.id).length)
  return ok<Activity[]>(page(rows, body).map((row) => record(call, row, user)))
})

route(
  'activity/getOne/:id',
  anyone,
  (call) => {
    const row = call.db(activities).find(call.params.id)
    return row && !row.isDraft ? ok<Activity>(record(call, row, call.user)) : refuse('活动不存在')
  },
  { method: 'GET' },
)

type SignedInCall = Call<string, typeof signedIn>

/** A society's activity is written by its members; which society that is, the server knows. */
function read(call: SignedInCall): Omit<ActivityRow, 'id' | 'isDraft'> {
  const { db, user, body, clock } = call
  const member = membershipOf(db, user)
  if (!member) throw new Refusal('请先加入社团')
  if (isMuted(call, member)) throw new Refusal('您已被禁言')
  const most = String(body.maxParticipant ?? '')
  if (!/^\d{0,6}$/.test(most)) throw new Refusal('参与人数格式错误')
  return {
    title: text(body.title, { name: '标题', least: 0, most: 25 }),
    content: text(body.content, { name: '参与须知', least: 0, most: 1000, asTyped: true }),
    files: fileAddresses(call, body.files, 9),
    tagIds: idsOf(body.tagIds, '标签', 5),
    startTime: readDateTime(body.startTime),
    endTime: readDateTime(body.endTime),
    location: text(body.location, { name: '地点', least: 0 }),
    maxParticipant: Number(most),
    atUserIds: idsOf(body.atUserIds, '提到的好友', 50),
    time: clock.now(),
    type: publisher.society,
    userId: user.id,
    societyId: member.placeId,
  }
}

route('activity/create', signedIn, (call) => {
  const activity = read(call)
  if (findPlace(call, society, activity.societyId).checkStatus !== placeReview.approved) {
    return refuse('社团通过审核后才能发布活动')
  }
  if (!activity.title) return refuse('请填写标题')
  if (!activity.content.trim()) return refuse('请填写正文')
  if (!activity.startTime || !activity.endTime) return refuse('请选择活动时间')
  if (activity.endTime < activity.startTime) return refuse('结束日期不能早于开始日期')
  // Nobody can change an activity once it is out. A draft may have waited for weeks.
  if (dayOf(activity.endTime) < dayOf(call.clock.now())) return refuse('活动时间已过，请重新选择')
  return ok<Id>(call.db(activities).add({ ...activity, isDraft: false }).id, '发布成功')
})

/** One draft a person: the app goes on with the one that it has kept. */
route('activity/draft', signedIn, (call) => {
  const draft = { ...read(call), isDraft: true }
  const known = call.db(activities).filter((row) => row.isDraft && row.userId === call.user.id)[0]
  if (known) Object.assign(known, draft)
  else call.db(activities).add(draft)
  return ok(null, '保存成功')
})

route('activityParticipator/select', anyone, (call) => {
  const { db, body, user } = call
  const rows = db(activityParticipators).filter(({ activityId }) => sameId(activityId, body.activityId as Id))
  return ok<ActivityParticipator[]>(
    page(rows, body).map(({ userId }) => {
      const person = db(people).find(userId)
      return {
        userId,
        userName: person?.name ?? '',
        profilePictureUrl: person?.profilePictureUrl ?? '',
        self: userId === user?.id,
        attention: Boolean(user && follows(db, user.id, userId)),
      }
    }),
  )
})
