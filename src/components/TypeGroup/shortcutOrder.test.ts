import { expect, it } from 'vitest'
import { moved } from '@/composables/useDragSort'
import { storage } from '@/platform/storage'
import { inUsersOrder, keepOrder } from './shortcutOrder'

const entry = (id: string) => ({ id, title: id, icon: 'star' as const, url: '/pages/Wallet/index' as const })
const ids = (entries: { id: string }[]) => entries.map(({ id }) => id).join('')

it('keeps the order of the user, whatever has come or gone since', () => {
  keepOrder(moved(['a', 'b', 'c', 'd'].map(entry), 0, 2))
  expect(ids(inUsersOrder(['a', 'b', 'c', 'd'].map(entry)))).toBe('bcad')
  expect(ids(inUsersOrder(['x', 'a', 'c', 'y'].map(entry)))).toBe('caxy')
  storage.set('profile-type-group-order', 'broken')
  expect(ids(inUsersOrder(['a', 'b'].map(entry)))).toBe('ab')
})
