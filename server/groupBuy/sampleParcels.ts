/*
 * Lists the sample parcels under the names by which sample orders refer to them.
 * `sampleDispatches` turns the entries into rows, and `sampleLines` finds a parcel's id by the
 * place of its key, so the sequence of the keys decides the ids. Small shared objects carry what
 * parcels of one group have in common, and an entry spreads one of them before adding its own
 * fields.
 */
import type { dispatchPayment, dispatchState } from '../../src/utils/codes'

interface SampleParcel {
  buyer: string
  leader: string
  state: keyof typeof dispatchState
  /** Hours ago. */
  hours: number
  /**
   * Replaces the payment status that would otherwise follow from state and number. "refundAgain"
   * also makes the parcel count as paid, so it gets a payment time.
   */
  payment?: keyof typeof dispatchPayment
  /**
   * Paid on the leader's own codes: such a parcel counts as paid once it has a number, and its
   * payment time is that of shipping.
   */
  byCodes?: boolean
  /** Yuan. */
  freight?: number
  /**
   * In yuan like the freight, and turned into fen when the row is made.
   */
  storageFee?: number
  discount?: number
  /**
   * How many pictures of a voucher to attach; the same picture is repeated.
   */
  vouchers?: number
  /**
   * Having one is what makes a parcel sent: it brings the shipping time and the tracking. Its
   * first two characters become the company code, "BG" or "QN" here.
   */
  number?: string
}

const mine = { buyer: '林小满', leader: '团长阿柚' }
const badges = { leader: '团长阿柚', byCodes: true }
/**
 * `as const` keeps the type of `state` at "done"; as a plain string it would fail the `satisfies`
 * check below.
 */
const binders = { leader: '林小满', state: 'done' as const, freight: 8 }

const cards = { leader: '蓝莓松饼', freight: 10 }

/** The parcels of the town by the names under which orders go with them. */
const parcels = {
  unpaid: { ...mine, state: 'unpaid', hours: 5, freight: 8.1, storageFee: 0.2 },
  failed: { ...mine, state: 'unpaid', hours: 30, freight: 8.1, payment: 'failed' },
  cancelled: { ...mine, state: 'cancelled', hours: 80, freight: 8.1 },
  toShip: { ...mine, state: 'toShip', hours: 28, freight: 8.1, storageFee: 0.3 },
  shipped: { ...mine, state: 'shipped', hours: 60, freight: 8.1, storageFee: 3, number: 'BG7734019288461' },
  signed: { ...mine, state: 'received', hours: 140, freight: 8.1, number: 'QN7734019288215' },
  done: { ...mine, state: 'done', hours: 400, freight: 8.1, storageFee: 4.8, number: 'BG7734019200001' },
  doneByCodes: {
    ...mine,
    state: 'done',
    hours: 500,
    freight: 8.1,
    storageFee: 3.4,
    byCodes: true,
    vouchers: 1,
    number: 'BG7734019200002',
  },
  refundLost: { ...mine, state: 'cancelled', hours: 50, freight: 8.1, payment: 'refundAgain' },
  deerUnpaid: {
    buyer: '小鹿',
    leader: '团长阿柚',
    state: 'unpaid',
    hours: 2,
    freight: 8.1,
    storageFee: 12,
    discount: 5,
  },
  badges1: { ...badges, buyer: '阿圆', state: 'toShip', hours: 9, freight: 12.3, storageFee: 1.4, vouchers: 1 },
  badges2: { ...badges, buyer: '小鹿', state: 'toShip', hours: 12, freight: 8.1, storageFee: 2.8 },
  badges3: { ...badges, buyer: '小明明', state: 'toShip', hours: 20, freight: 0, storageFee: 1.4 },
  badgesShipped: {
    ...badges,
    buyer: '小鹿',
    state: 'shipped',
    hours: 70,
    freight: 8.1,
    storageFee: 4,
    number: 'BG7734019288777',
  },
  badgesSigned: {
    ...badges,
    buyer: '阿圆',
    state: 'received',
    hours: 150,
    freight: 12.3,
    storageFee: 1.6,
    number: 'QN7734019288666',
  },
  badgesCancelled: { ...badges, buyer: '小鹿', state: 'cancelled', hours: 160, freight: 8.1, storageFee: 2.3 },
  badgesDone: {
    ...badges,
    buyer: '阿圆',
    state: 'done',
    hours: 360,
    freight: 12.3,
    storageFee: 7.2,
    number: 'BG7734019200555',
  },
  charmsDone: { ...badges, buyer: '海盐芝士', state: 'done', hours: 300, freight: 0, number: 'BG7734019200777' },
  binders8: { ...binders, buyer: '木木不困', hours: 330, number: 'QN7734019200888' },
  binders4: { ...binders, buyer: '小鹿', hours: 75, number: 'QN7734019200999' },
  cardsToShip: { ...cards, buyer: '阿圆', state: 'toShip', hours: 9 },
  cardsShipped: { ...cards, buyer: '小鹿', state: 'shipped', hours: 60, number: 'BG7734019277001' },
  cardsSigned: { ...cards, buyer: '木木不困', state: 'received', hours: 70, number: 'QN7734019277002' },
  cardsDone: { ...cards, buyer: '糯米团子', state: 'done', hours: 80, number: 'BG7734019277003' },
} satisfies Record<string, SampleParcel>

/**
 * `satisfies` leaves the literal keys in the type, so a misspelt parcel in a sample order is a
 * type error.
 */
export type ParcelName = keyof typeof parcels
/**
 * The same object under the wider type, so optional fields such as `payment` can be read from any
 * entry.
 */
export const sampleParcels: Record<ParcelName, SampleParcel> = parcels
