/*
 * Words every possible deed from the record's names and places, then picks one by operateType and
 * puts time, role and operator before it.
 */
import type { SortChartOperateRecord } from '@/api/grouponSortChartOperateRecord'

const roles = ['团长', '管理员', '团员']
const inBrackets = (name: string | null | undefined) => (name ? `【${name}】` : '')
/**
 * Row 0 is a place too and gives 第0配; only null and undefined take the missing text.
 */
const placeOf = (row: number | null | undefined, missing: string) => (row == null ? missing : `第${row}配`)

/** What was done to a schedule, told as one sentence. */
export function recordSentence(record: SortChartOperateRecord) {
  const { operateTime, operateUserName, originLocation, currLocation, quantity } = record
  const role = roles[record.operateUserRole] ?? '成员'
  const operator = `【${operateUserName || role}】`
  const [user, goods, box] = [record.userName, record.goodsName, record.typeName].map(inBrackets)
  const receiver = inBrackets(record.transferUserName)
  const added = Number(quantity) || 0
  const [from, to] = [placeOf(originLocation, '原位置'), placeOf(currLocation, '当前位置')]
  const rise = `使用位次卡将${goods}从${from}提升至${to}`
  const giveGoods = `将${user}${goods}转单给${receiver}`
  const giveOrder = `将${user}的整笔订单转单给${receiver}`
  // The position here is the operateType, 0 to 11, so an entry put in between would shift the
  // meaning of those after it.
  const deeds = [
    `对${box}${goods}拆出了超配部分`,
    `删除了${box}${goods}的超配部分`,
    `撤排了${user}${goods}`,
    `撤排了${goods}`,
    `对${box}进行了批量加配${added ? `，增加${added}配` : ''}`,
    `将${user}${goods}从${from}调整为${to}`,
    rise,
    giveGoods,
    giveOrder,
    rise,
    giveGoods,
    giveOrder,
  ]
  const deed = deeds[record.operateType]
  // An operateType beyond the list finds no deed; the sentence then leaves out the role.
  return `${operateTime ? `${operateTime}，` : ''}${deed ? role + operator + deed : `${operator}操作了${goods}`}`
}
