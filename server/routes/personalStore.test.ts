import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PersonalStore } from '../../src/api/personalStore'
import { storeRole, storeState } from '../../src/utils/codes'
import { postageTemplates, templatesOf } from '../commerce/freight'
import { startServer, type RunningServer } from '../index'
import { storeGoods } from '../store/goods'
import { storeNamed, stores } from '../store/stores'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeAll(async () => void (server = await startServer({ quiet: true })))
afterAll(() => server.close())

const as = <Data = unknown>(name: string, action: string, body: unknown = {}) =>
  call<Data>(server, action, body, personNamed(server.db, name).id)
const idOf = (name: string) => storeNamed(server.db, name).id
const read = async (name: string, id: unknown) => (await as<PersonalStore>(name, `personalStore/select/${id}`)).data

test('a store opens when everything is there that its buyers need, and is no draft again', async () => {
  const { id: templateId } = templatesOf(server.db, personNamed(server.db, '小熊掌柜').id)[0]!
  const { id: foreignTemplate } = templatesOf(server.db, personNamed(server.db, '云朵贩卖机').id)[0]!
  const id = (await as<number>('小熊掌柜', 'personalStore/insert', { name: '' })).data
  const publish = async (part: object) => {
    await as('小熊掌柜', 'personalStore/update', { id, ...part })
    return (await as('小熊掌柜', `personalStore/publish/${id}`)).message
  }
  expect(await publish({})).toBe('请填写标题')
  expect(await publish({ name: '小熊二店' })).toBe('请上传至少一张图片')
  expect(await publish({ shopPics: ['/app/files/1.png'] })).toBe('请选择所属分类')
  expect(await publish({ typeId: 1 })).toBe('请选择收款方式')
  expect(await publish({ paymentType: 0 })).toBe('请至少上传一张收款码')
  expect(await publish({ payTypeOne: '/app/files/code.png' })).toBe('请选择邮费模板')
  expect(await publish({ postageTemplate: foreignTemplate })).toBe('邮费模板不存在，请重新选择')
  expect(await read('小鹿', id)).toEqual({ id, status: 0 })
  expect(await publish({ postageTemplate: templateId, shopChatGroupType: 1 })).toBe('发布成功')
  const { shopChatGroupId } = server.db(stores).find(id)!
  expect(shopChatGroupId).toBeTruthy()

  expect(await as('小熊掌柜', 'personalStore/saveDraft', { id, name: '旧的' })).toMatchObject({ message: '店铺已发布' })
  expect(await publish({})).toBe('发布成功')
  expect(await as('小熊掌柜', 'personalStore/update', { id, paymentType: 1 })).toMatchObject({
    message: '发布后不允许修改收款方式',
  })
  expect(server.db(stores).find(id)).toMatchObject({ name: '小熊二店', status: 1, paymentType: 0, shopChatGroupId })
})

test('a template stays while a store that sells goes by it, whatever its id is', async () => {
  const template = server.db(postageTemplates).find('1934567890123456789')!
  const remove = () => as('林小满', `postageTemplate/delete/${template.id}`)
  for (const { id } of server.db(stores).filter((row) => row.postageTemplate === template.id)) {
    expect(await remove()).toMatchObject({ message: '该模板正在使用，不能删除' })
    await as('林小满', `personalStore/finish/${id}`)
  }
  expect(server.db(stores).filter((row) => row.postageTemplate === template.id).map(({ status }) => status)).not.toContain(1) // prettier-ignore
})

test('an ended store can still be edited', async () => {
  const id = idOf('毕业季小店')
  expect(server.db(stores).find(id)).toMatchObject({ status: storeState.ended })
  expect(await as('林小满', 'personalStore/update', { id, notice: '明年再见' })).toMatchObject({ success: true })
  expect(await read('林小满', id)).toMatchObject({ notice: '明年再见', status: storeState.ended })
})

test('helpers see and copy what they help with, and the money stays where it belongs', async () => {
  const id = idOf('云朵杂货铺')
  const roles = {
    云朵贩卖机: 'owner',
    小明明: 'goodsAdmin',
    小鹿: 'orderAdmin',
    阿圆: 'admin',
    青柠汽水: 'buyer',
  } as const
  for (const [name, role] of Object.entries(roles)) expect((await read(name, id)).role).toBe(storeRole[role])
  expect([(await read('小明明', id)).auth, (await read('小鹿', id)).auth]).toEqual(['', '2'])

  expect(await as('青柠汽水', `personalStore/copy/${id}`)).toMatchObject({ message: '无操作权限' })
  const copy = (await as<number>('小明明', `personalStore/copy/${id}`)).data
  expect(await read('小明明', copy)).toMatchObject({ name: '云朵杂货铺', role: storeRole.owner, status: 0 })
  expect(server.db(stores).find(copy)).toMatchObject({ paymentType: undefined, postageTemplate: undefined })
  const goodsIn = (shopId: number) => server.db(storeGoods).filter((row) => row.shopId === shopId).map(({ name }) => name) // prettier-ignore
  expect(goodsIn(copy)).toEqual(goodsIn(id))

  // Codes travel to their owner alone, so what a helper sends back must not wipe them out.
  const own = idOf('小熊仓库')
  await as('小熊掌柜', 'personalStoreAdmin/insert', { storeId: own, userId: personNamed(server.db, '小明明').id, goodsManager: 1 }) // prettier-ignore
  const record = await read('小明明', own)
  expect(record).not.toHaveProperty('payTypeOne')
  expect(await as('小明明', 'personalStore/update', { ...record, notice: '新公告' })).toMatchObject({ success: true })
  expect(server.db(stores).find(own)).toMatchObject({
    notice: '新公告',
    payTypeOne: expect.stringContaining('code-01'),
  })
})

test('the owner alone appoints: three people at most, nobody twice', async () => {
  const storeId = idOf('晴天文具铺')
  const add = async (name: string, by = '雾里看画') =>
    (await as(by, 'personalStoreAdmin/insert', { storeId, userId: personNamed(server.db, name).id, goodsManager: 1 })).message // prettier-ignore
  expect(await add('小鹿')).toBe('添加成功')
  expect(await add('阿圆', '小鹿')).toBe('无操作权限')
  expect(await add('小鹿')).toBe('请勿重复添加')
  expect(await add('雾里看画')).toBe('店长已有权限，无需添加')
  await add('阿圆')
  await add('小明明')
  expect(await add('青柠汽水')).toBe('管理员已达上限')
})
