import type { queueState } from '../../src/utils/codes'

/** The stall where the town stands in line. */
export const busyStall = '小熊掌柜的小摊'

interface SampleTicket {
  serialNo: number
  buyer: string
  state: keyof typeof queueState
  /** Since when it was their turn. */
  minutes?: number
  /** "小熊挂件*2". */
  goods?: string
}

const wares = ['小熊挂件', '木徽章*2', '会鞠躬的立牌', '小熊挂件*2 木徽章']
const served = '月见草 木木不困 海盐芝士 七七同学 糯米团子 夜航船 今天也要吃谷 雾里看画 蓝莓松饼 小明明'.split(' ')
/** Numbers whose holders got nothing; everybody else before 21 has their goods. */
const lost: Record<number, keyof typeof queueState> = { 4: 'timedOut', 9: 'cancelled', 13: 'passed', 17: 'timedOut' }

/** From number 21 on: who has paid, whose turn it is, and who still waits. */
const paid =
  '小鹿 七七同学 木木不困 海盐芝士 糯米团子 月见草 雾里看画 蓝莓松饼 夜航船 小明明 橘子味的风 豆沙面包'.split(' ')
const waiting = '青柠汽水 山茶花开了 南瓜不是瓜 星野咕咕 白桃乌龙 机械猫修理铺 今天也要吃谷 草莓收音机 团长阿柚'.split(
  ' ',
)
const turnNow = 33
const minutesOfTurn = 9

const since = (serialNo: number) => (turnNow - serialNo) * 4 + minutesOfTurn
const waresOf = (serialNo: number) => wares[serialNo % wares.length]

export const sampleLine: SampleTicket[] = [
  { serialNo: 1, buyer: '林小满', state: 'done', minutes: 30 * 60, goods: '小熊挂件' },
  ...Array.from({ length: 19 }, (_, index): SampleTicket => {
    const serialNo = index + 2
    const state = lost[serialNo] ?? 'done'
    const goods = state === 'timedOut' || state === 'cancelled' ? undefined : waresOf(serialNo)
    return { serialNo, buyer: served[index % served.length]!, state, minutes: since(serialNo), goods }
  }),
  ...paid.map((buyer, index): SampleTicket => {
    const serialNo = index + 21
    return { serialNo, buyer, state: 'paid', minutes: since(serialNo), goods: waresOf(serialNo) }
  }),
  { serialNo: turnNow, buyer: '阿圆', state: 'waiting', minutes: minutesOfTurn },
  ...waiting.map((buyer, index): SampleTicket => ({ serialNo: index + turnNow + 1, buyer, state: 'waiting' })),
]
