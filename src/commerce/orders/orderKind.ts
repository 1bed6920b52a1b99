import type { ApiResponse } from '@/api/request'
import type { PayeeCodes } from '@/commerce/checkout/useCollectionCodes'
import type StateChip from '@/components/StateChip/StateChip.vue'
import type { PageQuery } from '@/api/paging'
import type { DialogOptions } from '@/platform/messages'
import type { PagePath } from '@/platform/page'
import { codeTable, type CodeTableName } from '@/utils/codeTable'
import type { Fen } from '@/utils/money'
import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'

/** What the orders of all shops have. */
export interface AnyOrder {
  id: Id
  status: number
  paymentType: number
  createTime: string
  /** Pieces. */
  quantity: number
  payCertificatePic?: string | null
  /** Its seller hasn't looked at the last proof yet. */
  hasNewProof?: boolean
}

export type OrderSide = 'buyer' | 'seller'

/** What somebody is to an order, and which buttons of that side they have; all when missing. */
export interface OrderView<Button extends string> {
  side: OrderSide
  mayUse?: (button: Button) => boolean
}

export interface OrderState {
  label: string
  /** Where its page calls it otherwise. */
  title?: string
  tone?: InstanceType<typeof StateChip>['$props']['tone']
  /** Below "/static/images/". */
  picture?: string
  /** Money that comes now goes back. */
  isOver?: boolean
}

/** A state that a seller sets by hand, in their words. */
export interface StateChoice {
  label: string
  value: number
}

/** One call to the server, after a question where it can't be taken back. */
export interface OrderCall<Order> extends DialogOptions {
  question?: string
  /** It holds only for what its seller sees: the buyer or another seller may have been faster. */
  onlyAsShown?: boolean
  call: () => Promise<ApiResponse>
  done: string
  /** A list moves the order to the tab of that state, or drops it. */
  to?: number | 'gone'
  /** The order says this from now on, and stays where its seller works. */
  shows?: Partial<Order>
}
type OrderStep<Order> = OrderCall<Order> | { go: () => unknown }

/** Opens the order from a card, and pays on its page. */
export const payments = ['继续支付', '去支付', '支付', '支付尾款'] as const
export type Payment = (typeof payments)[number]

/** The words on the buttons, by the state of an order. */
type Buttons<Order, Name extends string> = {
  readonly [status: number]: readonly Name[] | ((order: Order) => readonly Name[])
}

/** The words on all buttons of one kind of orders. */
export type ButtonOf<Kind> = Kind extends OrderKind<infer _Order, infer Step, infer Way> ? Step | Way | Payment : never

/**
 * What can be done with an order, or with anything else that goes through states. A `Way` is a button whose work the list
 * or the page does itself.
 */
export interface ButtonTable<Order, Step extends string, Way extends string> {
  /** By the words on their buttons. */
  steps: Record<Step, (order: Order, at: { side: OrderSide; onPage: boolean }) => OrderStep<Order>>
  /** In their order; the last one that isn't plain is what most come for. */
  buttons: Record<OrderSide, Buttons<Order, Step | Way | Payment>>
  /** What a card in a list offers instead, where that differs. */
  cards?: Partial<Record<OrderSide, Buttons<Order, Step | Way | Payment>>>
  /** Buttons that not everything in their state has. */
  offered?: Partial<Record<Step | Way | Payment, (order: Order) => boolean>>
  /**
   * What is no main button: nowhere, or not on a card, where somebody else's step is rarely what its reader has come for.
   */
  plain: Partial<Record<Step | Way, 'everywhere' | 'on cards'>>
  /** Filled as the main one is, wherever they stand. */
  filled?: readonly (Step | Way)[]
  /** Asks again for money that went back and didn't arrive; nothing where none did. */
  refund?: (order: Order) => (() => Promise<ApiResponse>) | undefined
}

/** What is due, before the buttons of an order's page, after its pieces or what has been paid. */
export interface BarSum {
  words: string
  amount: Fen
}

/** Everything that differs between the orders of the kinds of shops. */
export interface OrderKind<Order extends AnyOrder, Step extends string, Way extends string> extends ButtonTable<
  Order,
  Step,
  Way
> {
  read: (id: Id) => Promise<ApiResponse<Order | null>>
  page: PagePath
  /** Whom a buyer turns to. */
  seller: string
  /** The reader's own, newest first, and where all of them stand. */
  bought: { select: (query: PageQuery & { status: number | null }) => Promise<ApiResponse<Order[]>>; page: PagePath }
  states: { readonly [status: number]: OrderState }
  pay: {
    /** All that is due now; nothing where no payment is. */
    due: (order: Order) => Fen | undefined
    /** False for one that has handed its payments over to another. */
    isAsked?: (order: Order) => boolean
    /** The payments that have come; missing where an order is paid in one go. */
    made?: (order: Order) => Id[]
    /** While something is due; missing where the page names that above. */
    barSum?: (order: Order, due: Fen, side: OrderSide) => BarSum
    /** What its button pays, where that isn't all that is due. */
    next?: (order: Order) => Fen | undefined
    /** Said where an open order has no payment that is due yet. */
    early?: string
    ask: (order: Order, payment: { phoneType: number; payType: PayType }) => Promise<ApiResponse<PaymentData>>
    /** Tells the server that a payment did not go through. */
    report: (order: Order, tradeNo: string) => Promise<unknown>
    /** Sellers see, too, through whom an order can be paid online. */
    providerForSellers?: boolean
    /** How long an online order waits for its first payment; then it stands in `timedOut`. */
    window: (order: Order) => { since?: string | null; minutes: number } | false
    timedOut: number
  }
  /** What was paid online so far; missing where the payments themselves tell of refunds. */
  paid?: (order: Order) => Fen
  /** The seller's own codes, and the proofs of what was paid to them. */
  codes: (order: Order) => Promise<ApiResponse<PayeeCodes | PayeeCodes[] | null>>
  saveProofs: (proofs: { id: Id; payCertificatePic: string }) => Promise<unknown>
}

/** Whether a payment has come since there were these: something else may have become due while somebody paid. */
export const hasPaid = <Order extends AnyOrder>(
  { pay }: Pick<OrderKind<Order, never, never>, 'pay'>,
  order: Order,
  before: readonly Id[] = [],
) => pay.due(order) === undefined || !!pay.made?.(order).some((id) => !before.includes(id))

/** The labels come from the code table, unless the states say otherwise. */
export const statesOf = (
  table: CodeTableName,
  own: Record<number, Partial<OrderState>>,
): { readonly [status: number]: OrderState } =>
  Object.fromEntries(codeTable[table].map(({ value, label }) => [value, { label, ...own[value] }]))
