import { expect, test } from 'vitest'
import type { ReceiveAddress } from '../../src/api/receiveAddress'
import { startServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'

test('addresses are their owner’s alone, stand in real regions, and one is the default', async () => {
  const server = await startServer({ quiet: true })
  const as = (name: string, action: string, body: unknown) =>
    call<ReceiveAddress[]>(server, `receiveAddress/${action}`, body, personNamed(server.db, name).id)
  const mine = async () => (await as('林小满', 'select', { page: 1, size: 999 })).data
  const [first, second] = await mine()

  expect(await as('青柠汽水', 'update', { ...first, person: '别人' })).toMatchObject({ success: false })
  expect(await as('青柠汽水', 'delete', [first!.id])).toMatchObject({ success: false })
  expect(await as('林小满', 'add', { ...first, cityCode: '440100' })).toMatchObject({ message: '请选择所在地区' })
  expect(await as('林小满', 'update', { ...second, provinceName: '月球', isDefault: 1 })).toMatchObject({
    success: true,
  })

  const defaults = (await mine()).filter(({ isDefault }) => isDefault)
  expect(defaults).toMatchObject([{ id: second!.id, provinceName: '广东省' }])
  await server.close()
})
