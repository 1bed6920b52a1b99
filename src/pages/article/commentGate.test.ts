/*
 * Checks the gate's answer together with its message: a refusal shows one toast, a permission
 * none.
 */
import { expect, test, vi } from 'vitest'
import { toast } from '@/platform/messages'
import { mayComment } from './commentGate'

// Swaps toast for a mock that counts its calls.
vi.mock('@/platform/messages')

test.each([
  ['a member', { originType: 2, userRole: 2 }, true],
  ['the owner', { originType: 2, userRole: 0 }, true],
  ['a muted member', { originType: 2, userRole: 2, isMuted: true }, false],
  ['somebody who left', { originType: 2, userRole: 3 }, false],
  ['a stranger', { originType: 2, userRole: -1 }, false],
  ['nobody', { originType: 2, userRole: null }, false],
  ['anybody outside circles', { originType: 1, userRole: null, isMuted: true }, true],
])('a circle lets its members comment: %s', (_, post, may) => {
  // The cases share that mock; without clearing, earlier refusals would be counted again.
  vi.mocked(toast).mockClear()
  expect(mayComment(post)).toBe(may)
  expect(toast).toHaveBeenCalledTimes(may ? 0 : 1)
})
