/*
 * Checks how shownQuantity adds up a member's entries for one goods under different filters.
 */
import { expect, it } from 'vitest'
import { groupOrderState } from '@/utils/codes'
import { shownQuantity, type StatusFilter } from './statusChips'

const { unpaid, paid, restPaid } = groupOrderState

it.each<[StatusFilter, number]>([
  [undefined, 6],
  ['mine', 6],
  [paid, 5],
  [unpaid, 1],
  [groupOrderState.done, 0],
])('shows with the filter %s %i sets of a goods that was paid for in part', (filter, shown) => {
  // Goods 7 has 2 + 1 + 3 = 6 sets; the paid filter also takes those with restPaid, so 2 + 3 = 5.
  const entries = [
    { id: 7, quantity: 2, orderStatus: paid },
    { id: 8, quantity: 9, orderStatus: paid },
    { id: 7, quantity: 1, orderStatus: unpaid },
    { id: 7, quantity: 3, orderStatus: restPaid },
  ]
  expect(shownQuantity({ bodyDataDto: entries, orderStatus: paid }, '7', filter, true)).toBe(shown)
})
