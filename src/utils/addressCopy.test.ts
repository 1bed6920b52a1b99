/*
 * Checks the one line that goes to the clipboard when parts of a receiver are null.
 */
import { expect, test } from 'vitest'
import { receiverText } from './addressCopy'

test('an address is copied without the parts that are missing', () => {
  const parcel = { receivePerson: '林小满', receivePhone: '13800138000', receiveAddress: '上海市' }
  expect(receiverText({ ...parcel, receiveAddressDetail: null })).toBe('林小满 13800138000 上海市')
  // Without a phone no double space stays behind.
  expect(receiverText({ ...parcel, receivePhone: null, receiveAddressDetail: '漕溪北路 1 号' })).toBe(
    '林小满 上海市漕溪北路 1 号',
  )
})
