import { lotteryCondition, lotteryPart, lotteryState, type CodeOf } from '../../src/utils/codes'
import { table } from '../core/table'
import { personNamed, townspeople } from './people'

export interface LotteryRow {
  id: number
  userId: number
  name: string
  quantity: number
  /** 1: the prizes come by post. */
  type: number
  conditionList: number[]
  endTime: number
  status: CodeOf<typeof lotteryState>
}

interface Sample extends Pick<LotteryRow, 'name' | 'quantity' | 'type' | 'conditionList'> {
  by: string
  /** Hours from the next full one. */
  hours: number
  isCancelled?: boolean
  /** In the order in which they joined; once the prizes are drawn, the first have won. */
  members?: string[]
  /** How many more of the town's people take part. */
  others?: number
}

const { like, follow, collect } = lotteryCondition
const day = 24

const samples: Sample[] = [
  {
    by: '小熊掌柜',
    name: '星海立牌一套',
    quantity: 3,
    type: 1,
    conditionList: [like, follow],
    hours: -4 * day,
    members: ['林小满'],
    others: 14,
  },
  {
    by: '云朵贩卖机',
    name: '贴纸盲袋',
    quantity: 2,
    type: 1,
    conditionList: [like, collect],
    hours: -2 * day,
    members: ['小鹿', '阿圆', '林小满'],
    others: 9,
  },
  {
    by: '林小满',
    name: '手绘头像一张',
    quantity: 1,
    type: 0,
    conditionList: [like, follow, collect],
    hours: 14 * day,
    isCancelled: true,
  },
  { by: '林小满', name: '谷子收纳册三本', quantity: 3, type: 1, conditionList: [like, follow], hours: 5 * day },
  { by: '林小满', name: '夏日明信片套组', quantity: 10, type: 1, conditionList: [like], hours: 9 * day, others: 8 },
  {
    by: '团长阿柚',
    name: '团长福袋',
    quantity: 5,
    type: 1,
    conditionList: [follow],
    hours: 3 * day,
    members: ['林小满'],
    others: 40,
  },
  {
    by: '青柠汽水',
    name: '汽水色手机壁纸',
    quantity: 20,
    type: 0,
    conditionList: [],
    hours: 0,
    members: ['林小满'],
    others: 5,
  },
]

const hour = 3600_000

export const lotteries = table<LotteryRow>('lotteries', ({ db, now }) =>
  samples.map(({ by, name, quantity, type, conditionList, hours, isCancelled }) => ({
    name,
    quantity,
    type,
    conditionList,
    userId: personNamed(db, by).id,
    endTime: (Math.floor(now / hour) + 1 + hours) * hour,
    status: isCancelled ? lotteryState.cancelled : hours < 0 ? lotteryState.drawn : lotteryState.open,
  })),
)

interface LotteryMemberRow {
  id: number
  lotteryId: number
  userId: number
  status: CodeOf<typeof lotteryPart>
}

export const lotteryMembers = table<LotteryMemberRow>('lotteryMembers', ({ db, random }) =>
  samples.flatMap(({ by, hours, quantity, members = [], others = 0 }, index) => {
    const rest = townspeople(db).filter(({ name }) => ![by, '林小满', ...members].includes(name))
    const guests = rest.sort(() => random() - 0.5).slice(0, others)
    const resultOf = (place: number) => (place < quantity ? lotteryPart.won : lotteryPart.lost)
    return [...members.map((name) => personNamed(db, name)), ...guests].map((member, place) => ({
      lotteryId: index + 1,
      userId: member.id,
      status: hours < 0 ? resultOf(place) : lotteryPart.joined,
    }))
  }),
)
