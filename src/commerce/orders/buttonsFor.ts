import type { AnyOrder, OrderKind, OrderView, Payment } from './orderKind'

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

interface Acts<Step, Way extends string> {
  take: (step: Step) => unknown
  pay: () => unknown
  /** Buttons without a way are left out. */
  ways: Partial<Record<Way, () => unknown>>
}

const payments: readonly string[] = ['继续支付', '支付', '支付尾款'] satisfies Payment[]

/** What can be done with an order now, on its page or on its card in a list. */
export function buttonsFor<Order extends AnyOrder, Step extends string, Way extends string>(
  { buttons, cards, steps, plain }: OrderKind<Order, Step, Way>,
  order: Order,
  { side, mayUse = () => true }: OrderView<Step | Way | Payment>,
  onPage: boolean,
  { take, pay, ways }: Acts<Step, Way>,
): OrderButton[] {
  const entry = (onPage ? undefined : cards?.[side]?.[order.status]) ?? buttons[side][order.status] ?? []
  const names = typeof entry === 'function' ? entry(order) : entry
  return names.flatMap((text, index) => {
    const where = plain[text as Step]
    const isPlain = where === 'everywhere' || (where === 'on cards' && !onPage)
    const button = (act: () => unknown) => ({ text, main: index === names.length - 1 && !isPlain, act })
    if (!mayUse(text)) return []
    if (payments.includes(text)) return button(pay)
    if (text in steps) return button(() => take(text as Step))
    const way = ways[text as Way]
    return way ? button(way) : []
  })
}
