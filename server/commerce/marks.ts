import { Refusal, text, whole } from '../core'

/** A word that sellers put on an order. */
export interface OrderMark {
  /** 0 its buyer reads it too, 1 only who runs the shop. */
  type: number
  content: string
}

export const isPublic = ({ type }: OrderMark) => type === 0

/** The marks of an order as a page sends them: the JSON text of the whole list. */
export function readMarks(value: unknown, most: number): OrderMark[] {
  let marks: unknown
  try {
    marks = JSON.parse(text(value, { name: '标记', least: 0, most: 5000 }) || '[]')
  } catch {
    throw new Refusal('标记格式错误')
  }
  if (!Array.isArray(marks)) throw new Refusal('标记格式错误')
  if (marks.length > most) throw new Refusal(`标记不超过${most}个`)
  return marks.map((mark: Partial<OrderMark> | null) => ({
    type: whole(mark?.type ?? 0, { name: '标记类型', most: 1 }),
    content: text(mark?.content, { name: '标记内容', least: 0, most: 5 }),
  }))
}

/** Adds what each order lacks: one page sends the new mark alone, another one all marks of an order. */
export function addMarks(
  orders: readonly { orderNo: string; marks: OrderMark[] }[],
  sent: readonly OrderMark[],
  most: number,
) {
  const isSame = (a: OrderMark, b: OrderMark) => a.type === b.type && a.content === b.content
  const marked = orders.map((order) => {
    const added = sent.filter((mark) => !order.marks.some((one) => isSame(one, mark)))
    return { order, marks: [...order.marks, ...added] }
  })
  const full = marked.find(({ marks }) => marks.length > most)
  if (full) throw new Refusal(`订单${full.order.orderNo}的标记不超过${most}个`)
  for (const { order, marks } of marked) order.marks = marks
}
