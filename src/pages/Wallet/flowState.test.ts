/*
 * Checks the outcome and the text of a statement row side by side, since both weigh the review
 * before the payment.
 */
import { expect, it } from 'vitest'
import { outcomeOf, stateText } from './flowState'

// An approved row with status 0 is neither waiting for review nor refused, so its payment status
// decides: it has a label but isn't final, hence "waiting".
it.each([
  ['under review', { checkStatus: 0, status: 0 }, 'waiting', '审核中'],
  ['under review, as texts', { checkStatus: '0', status: '0' }, 'waiting', '审核中'],
  ['refused', { checkStatus: 2, status: 0 }, 'failed', '审核拒绝'],
  ['sent back by the bank', { checkStatus: 1, status: 4 }, 'failed', '提现失败'],
  ['approved', { checkStatus: 1, status: 0 }, 'waiting', '提现发起'],
  ['on its way', { checkStatus: 1, status: 1 }, 'waiting', '提现中'],
  ['paid', { checkStatus: 1, status: 2 }, 'done', '提现完成'],
  ['a sale, which nobody reviews', { checkStatus: null, status: 3 }, 'done', '交易成功'],
  ['a record that could not be read', {}, undefined, ''],
])('never calls a withdrawal done before it is: %s', (_, row, outcome, text) => {
  expect([outcomeOf(row as object), stateText(row as object)]).toEqual([outcome, text])
})
