/*
 * Holds the check-in activity: its rules and rewards as HTML, the stages that a streak can reach
 * and the tasks that earn cards. The reward texts are built from the stages, so both show the same
 * prizes.
 */
import { Refusal, table, type Db } from '../core'
import { pictureName } from '../world/pictureName'
import { pictureAddress } from '../world/pictures'

interface Stage {
  id: number
  /** Days in a row. */
  days: number
  name: string
  picture: string
}

interface CheckInActivity {
  id: number
  rules: string
  rewards: string
  /** Each earns a card for so many posts that people liked. */
  tasks: { id: number; posts: number }[]
  stages: Stage[]
}

const prize = (id: number, days: number, name: string, picture: number): Stage => ({
  id,
  days,
  name,
  picture: pictureAddress(pictureName('goods', picture)),
})

/**
 * Claims keep a stage's id, so an id must stay with its prize. The order here follows neither ids
 * nor days.
 */
const stages = [
  prize(3, 15, '亚克力挂件一枚', 5),
  prize(1, 3, '双人小卡一组', 7),
  prize(4, 25, '星星小熊玩偶一只', 12),
  prize(2, 6, '闪粉徽章一枚', 2),
]

const rules = `
<h3>签到规则</h3>
<ol>
<li>每天可签到一次，以北京时间为准，零点后可再次签到。</li>
<li>连续签到天数按自然月计算，每月 1 日重新开始。</li>
<li>漏签的日子可以用补签卡补回，仅限当月，每张补一天。</li>
<li>达到对应天数即可领取奖励，每个奖励每月限领一次，请在连续签到中断前领取。</li>
<li>奖励按领取时选择的地址寄出，寄出后不再更改。</li>
</ol>`

/**
 * Sorts a copy, since `sort` works in place and would reorder the stages too. The texts run 3, 6,
 * 15, 25 days.
 */
const rewards = [...stages]
  .sort((a, b) => a.days - b.days)
  .map(({ days, name, picture }) => `<h3>连续签到 ${days} 天</h3><p>${name}</p><img src="${picture}">`)
  .join('')

/**
 * Tasks for 1, 5 and 20 posts get the ids 1, 2 and 3, which sign cards refer to.
 */
export const checkInActivities = table<CheckInActivity>(
  'checkInActivities',
  () => [{ rules, rewards, stages, tasks: [1, 5, 20].map((posts, index) => ({ id: index + 1, posts })) }],
  { always: true },
)

export const currentActivity = (db: Db) => db(checkInActivities).all()[0]

export function findActivity(db: Db, signId: unknown) {
  const activity = db(checkInActivities).find(signId)
  if (!activity) throw new Refusal('签到活动不存在')
  return activity
}
