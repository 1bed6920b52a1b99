import { payments, type ButtonTable, type OrderCall, type OrderView, type Payment } from './orderKind'

/** A button on an order; the main one is what its reader has most likely come for. */
export interface OrderButton {
  text: string
  main?: boolean
  act: () => unknown
}

/** On the page of an order, where a ring turns in what was tapped. */
export interface BarButton extends OrderButton {
  /** Small beneath its words. */
  note?: string
  busy?: boolean
}

interface Acts<Order, Way extends string> {
  /** Does a step that the server takes part in, to the order that its question is about. */
  send: (name: string, call: OrderCall<Order>, order: Order) => unknown
  pay: () => unknown
  /** Buttons without a way are left out. */
  ways: Partial<Record<Way, (order: Order) => unknown>>
}

/** What can be done with an order now, on its page or on its card in a list. */
export function buttonsFor<Order, Step extends string, Way extends string>(
  { buttons, cards, offered, steps, plain, filled, refund }: ButtonTable<Order, Step, Way>,
  order: Order & { status: number },
  { side, mayUse = () => true }: OrderView<Step | Way | Payment>,
  onPage: boolean,
  { send, pay, ways }: Acts<Order, Way>,
): OrderButton[] {
  const entry = (onPage ? undefined : cards?.[side]?.[order.status]) ?? buttons[side][order.status] ?? []
  const names = typeof entry === 'function' ? entry(order) : entry
  const main = names.filter((name) => (onPage ? plain[name as Step] !== 'everywhere' : !plain[name as Step])).pop()

  function take(name: Step) {
    const step = steps[name](order, { side, onPage })
    return 'go' in step ? step.go() : send(name, step, order)
  }
  function actOf(name: (typeof names)[number]) {
    if ((payments as readonly string[]).includes(name)) return pay
    if (name in steps) return () => take(name as Step)
    const way = ways[name as Way]
    return way ? () => way(order) : undefined
  }
  const own = names.flatMap((text) => {
    const isOffered = mayUse(text) && (offered?.[text]?.(order) ?? true)
    const act = isOffered ? actOf(text) : undefined
    return act ? { text, main: text === main || filled?.includes(text as Step), act } : []
  })

  const call = onPage && side === 'buyer' ? refund?.(order) : undefined
  if (!call) return own
  const text = '申请退款'
  return [{ text, act: () => send(text, { call, done: '申请成功，退款将在1~3个工作日内原路返回' }, order) }, ...own]
}
