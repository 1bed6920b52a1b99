import { findActivity } from '../account/checkInActivity'
import { hasCardOf, makeUp, signCards, unusedCards } from '../account/checkIns'
import { ok, refuse, route, signedIn } from '../core'
import { effectivePostsOf } from '../posts/fame'

route('signCardRecord/getCardCount/:id', signedIn, (call) => {
  findActivity(call.db, call.params.id)
  return ok<number>(unusedCards(call, call.user).length)
})

route('signCardRecord/getRequireArticleCount', signedIn, (call) => ok<number>(effectivePostsOf(call, call.user.id)))

route('signCardRecord/getCard', signedIn, (call) => {
  const { db, user, body } = call
  const task = findActivity(db, body.signId).tasks.find(({ id }) => id === Number(body.signCardId))
  if (!task) return refuse('任务不存在')
  if (hasCardOf(call, user, task.id)) return refuse('您已领取过该补签卡')
  if (effectivePostsOf(call, user.id) < task.posts) return refuse('未达到领取要求')
  db(signCards).add({ userId: user.id, taskId: task.id })
  return ok(null, '领取成功')
})

route('signCardRecord/supplementarySign', signedIn, (call) => {
  findActivity(call.db, call.body.signId)
  makeUp(call, call.user, call.body.signData)
  return ok(null, '补签成功')
})
