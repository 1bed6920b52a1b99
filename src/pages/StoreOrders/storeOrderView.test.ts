import { expect, it } from 'vitest'
import { storeOrderView } from './storeOrderView'

it.each([
  ['a buyer from their own list', {}, 2, false],
  ['a buyer from a message', { userRole: '2', auths: 'false' }, 2, false],
  ['somebody whose role is empty, which is no owner', { userRole: '', auths: '' }, 2, false],
  ['the owner', { userRole: '0', auths: 'true' }, 0, true],
  ['the owner without the flag', { userRole: '0' }, 0, true],
  ['an admin of goods', { userRole: '1', auths: 'false' }, 1, false],
  ['an admin of orders', { userRole: '3', auths: '2' }, 3, true],
])('knows %s', (_, query, role, isSeller) => expect(storeOrderView(query)).toMatchObject({ role, isSeller }))
