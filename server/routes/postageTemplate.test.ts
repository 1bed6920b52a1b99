import { expect, test } from 'vitest'
import type { PostageTemplate } from '../../src/api/postageTemplate'
import { freightFor, templateInForce } from '../commerce/freight'
import { startServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'

const place = (code: string) => ({ code })
const form = (...postageTemplateListParams: object[]) => ({ name: '新', rule: '0', postageTemplateListParams })
const charge = (postage: unknown, ...codes: string[]) => ({ type: 0, postage, areaList: codes.map(place) })
const barred = (...codes: string[]) => ({ type: 1, areaList: codes.map(place) })

test('freight rules are their owner’s, name each province once, and are replaced whole', async () => {
  const server = await startServer({ quiet: true })
  const as = (name: string, action: string, body: unknown = {}) =>
    call<PostageTemplate[]>(server, `postageTemplate/${action}`, body, personNamed(server.db, name).id)
  const { id } = (await as('团长阿柚', 'select')).data.find(({ name }) => name === '全国')!

  const refused: [object, string][] = [
    [form(charge('8', '310000'), barred('310000')), '「上海市」不能重复设置'],
    [form(charge('1.005', '310000')), '运费最多两位小数'],
    [form(charge('-1', '310000')), '运费不能低于0'],
    [form(charge('1.2.3', '310000')), '运费格式错误'],
    [form(charge('8', '999999')), '地区不存在'],
  ]
  for (const [template, message] of refused) {
    expect(await as('团长阿柚', 'update', { id, ...template })).toMatchObject({ success: false, message })
  }
  const changed = form(charge('9.95', '310000'), barred())
  expect(await as('青柠汽水', 'update', { id, ...changed })).toMatchObject({ message: '邮费模板不存在' })
  expect(await as('团长阿柚', `delete/${id}`)).toMatchObject({ message: '该模板正在使用，不能删除' })
  expect(await as('团长阿柚', 'update', { id, ...changed })).toMatchObject({ success: true })

  const inForce = templateInForce(server.db, personNamed(server.db, '团长阿柚').id)
  expect(freightFor(inForce, '310000', 3)).toBe(995)
  // Barred before the change, and in no entry since.
  expect(freightFor(inForce, '540000', 3)).toBe(0)
  await server.close()
})

test('a leader has one choice of freight, whichever phone makes it', async () => {
  const server = await startServer({ quiet: true })
  const { id: userId } = personNamed(server.db, '林小满')
  const send = (action: string, body: unknown = {}) =>
    call<{ id: number; postageModel: string }>(server, `grouponOwnerPostageTemplate/${action}`, body, userId)
  const first = (await send('selectByUserId')).data
  expect(first.postageModel).toBe('1934567890123456789')

  await send(`delete/${first.id}`)
  expect((await send('selectByUserId')).data).toBeNull()
  for (const postageModel of [first.postageModel, first.postageModel])
    await send('add', { postageType: 3, postageModel })
  const second = (await send('selectByUserId')).data
  expect(await send(`delete/${first.id}`)).toMatchObject({ success: false })
  await send(`delete/${second.id}`)
  expect((await send('selectByUserId')).data).toBeNull()
  await server.close()
})
