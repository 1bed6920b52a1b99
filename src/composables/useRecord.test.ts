import { expect, test, vi } from 'vitest'
import type { ApiResponse } from '@/api/request'
import { TransportError, transportCodes } from '@/platform/http'
import { toastInTurn } from '@/platform/messages'
import { useRecord } from './useRecord'

vi.mock('@/platform/messages')

const answer = (likes: number) => ({ code: 200, success: true, message: '', data: { likes } })

test('a failed reload keeps what is shown, and is told once', async () => {
  const load = vi.fn<() => Promise<ApiResponse<{ likes: number }>>>().mockResolvedValueOnce(answer(1))
  const { data, state, reload } = useRecord(load)
  await vi.waitFor(() => expect(state.value).toBe('ready'))
  // The request layer has told of these two.
  load.mockRejectedValueOnce('服务器忙').mockRejectedValueOnce(new TransportError(transportCodes.interrupted, ''))
  expect([await reload(), await reload()]).toEqual([false, false])
  expect(toastInTurn).not.toHaveBeenCalled()
  load.mockRejectedValueOnce(new TransportError(transportCodes.timeout, ''))
  expect(await reload()).toBe(false)
  expect(toastInTurn).toHaveBeenCalledExactlyOnceWith('加载失败')
  expect(data.value).toEqual({ likes: 1 })
})

test('an answer that does not know of the latest change is put right, or asked for again', async () => {
  const load = vi.fn(async () => answer(1))
  const { data, state, reload, change } = useRecord(load)
  change(({ likes }) => (likes === 1 ? { likes: 5 } : undefined))
  await vi.waitFor(() => expect(state.value).toBe('ready'))
  expect(data.value).toEqual({ likes: 5 })
  const late = reload()
  change({ likes: 2 })
  load.mockResolvedValueOnce({ ...answer(2), message: 'edited elsewhere, too' })
  expect(await late).toBe(true)
  expect(data.value).toEqual({ likes: 2 })
  expect(load).toHaveBeenCalledTimes(3)
})
