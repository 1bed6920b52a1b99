/*
 * Checks which ids open a page and which page it is, with the page module mocked so that calls are
 * recorded.
 */
import { expect, test, vi } from 'vitest'
import { openPage, switchTab } from '@/platform/page'
import { openUser } from './openUser'

vi.mock('@/platform/page')
// Id 1 plays the signed-in user, whose page is the profile tab.
vi.mock('./validate', () => ({ isCurrentUser: (id: unknown) => String(id) === '1' }))

test('a mention leads to a person and nowhere else', async () => {
  for (const id of ['../../booth/delete/12', '12/../3', '12?x=1', '..', '', undefined]) await openUser(id)
  expect(openPage).not.toHaveBeenCalled()
  await openUser('u_12-3')
  expect(openPage).toHaveBeenCalledWith('/pages/profile/ViewDetails', { userId: 'u_12-3' })
  await openUser(1)
  expect(switchTab).toHaveBeenCalledWith('/pages/profile/index')
})
