import { lotteryState, type CodeOf } from '../../src/utils/codes'
import { table } from '../core/table'
import { nobody, type Crowd } from './crowds'
import { people, personNamed } from './people'

export interface LotteryRow {
  id: number
  userId: number
  name: string
  quantity: number
  /** What joining takes: 0 like the post, 1 follow the author, 2 collect the post. */
  conditionList: number[]
  endTime: number
  status: CodeOf<typeof lotteryState>
  joined: Crowd
  winners: number[]
}

const day = 24 * 3600_000

/** Owner, name, prizes, conditions, days until the draw. */
const given: [owner: string, name: string, quantity: number, conditions: number[], days: number][] = [
  ['小熊掌柜', '星海立牌一套', 3, [0, 1], -4],
  ['林小满', '谷子收纳册三本', 3, [0, 1], 5],
  ['林小满', '夏日明信片套组', 10, [0], 9],
  ['林小满', '手绘头像一张', 1, [0, 1, 2], 14],
  ['团长阿柚', '团长福袋', 5, [1], 3],
  ['云朵贩卖机', '贴纸盲袋', 20, [0, 2], 6],
]

export const lotteries = table<LotteryRow>('lotteries', ({ db, now, between }) => {
  const everybody = db(people).all()
  return given.map(([owner, name, quantity, conditionList, days]) => {
    const joined: Crowd = { ...nobody(), others: between(20, 900) }
    for (const { id, name: member } of everybody) if (member !== owner && between(0, 2) === 0) joined.known.add(id)
    if (owner !== '林小满') joined.known.add(1)
    const userId = personNamed(db, owner).id
    const isOver = days < 0
    return {
      userId,
      name,
      quantity,
      conditionList,
      endTime: Math.floor((now + days * day) / 3600_000) * 3600_000,
      status: isOver ? lotteryState.drawn : lotteryState.open,
      joined,
      winners: isOver ? [...joined.known].slice(0, quantity) : [],
    }
  })
})
