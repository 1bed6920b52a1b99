import { expect, test } from 'vitest'
import type { ApiResponse } from '@/api/request'
import { groupOrderState } from '@/utils/codes'
import { movedOn, type Readable } from './asShown'
import type { AnyOrder } from './orderKind'

const { unpaid, paid, restDue } = groupOrderState

test('a proof that has just come holds back whoever says that nothing has, or ends the order, and nobody else', async () => {
  const shown = (status: number): AnyOrder => ({ id: 1, status, paymentType: 0, createTime: '', quantity: 1 })
  const isHeldBack = async (status: number, wanted?: number) => {
    const now = { ...shown(status), payCertificatePic: '["/proof.webp"]' }
    const read = async () => ({ data: now }) as ApiResponse<AnyOrder>
    const due = (order: AnyOrder) => (order.status === paid ? undefined : 100)
    const kind = { read, pay: { due } } as unknown as Readable<AnyOrder>
    return (await movedOn(kind, [shown(status)], { wanted })).length > 0
  }
  for (const [status, wanted, expected] of [
    [unpaid, undefined, true],
    [unpaid, paid, false],
    [unpaid, restDue, false],
    [restDue, paid, false],
    [paid, paid, false],
    [unpaid, unpaid, true],
    [restDue, unpaid, true],
    [restDue, restDue, true],
    [paid, unpaid, true],
  ] as const) {
    expect(await isHeldBack(status, wanted), `${status} to ${wanted}`).toBe(expected)
  }
})
