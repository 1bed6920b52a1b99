/*
 * Checks which request the api functions build, with `request` replaced by a mock so that nothing
 * is sent. The table runs one call per row through the real `client` and compares method, address
 * and body. Two more tests cover the query of a GET and the escaping of ids in the path.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { deleteArticle, getArticle } from './article'
import { likeArticle } from './articleInteract'
import { publishBooth } from './booth'
import { moveBoothGoodsMaster } from './boothGoodsMaster'
import { confirmBoothOrder } from './boothOrder'
import { getOneCircleGroup } from './circleGroup'
import { get } from './client'
import { getMyCorporation, getOneCorporation } from './corporation'
import { getOtherUserInfo } from './user'
import { setUserTag } from './userHome'
import { getUserArticle } from './userPersonal'

/**
 * `vi.mock` is moved above the imports, so its factory needs a mock that exists by then;
 * `vi.hoisted` creates it early enough.
 */
const { request } = vi.hoisted(() => ({ request: vi.fn() }))
vi.mock('./request', () => ({ request }))

// Forgets earlier calls; otherwise the exactly-once checks would count those of the tests before.
beforeEach(() => request.mockReset())

const goods = { id: 3, boothId: 1, name: '徽章', filePath: '', status: 1 }

// Columns: title, call, method and action separated by one space, and the expected body.
test.each([
  [
    'a record is the body',
    () => getArticle({ id: 3, originType: 1 }),
    'POST article/getArticle',
    { id: 3, originType: 1 },
  ],
  ['an id stands in the path', () => likeArticle(3), 'POST articleInteract/likeArticle/3', undefined],
  ['a post is deleted by method', () => deleteArticle('12'), 'DELETE article/deleteArticle/12', undefined],
  ['a circle is read', () => getOneCircleGroup(5), 'GET circleGroup/getOne/5', undefined],
  ['a society is read', () => getOneCorporation(5), 'GET corporation/getOne/5', undefined],
  ["the user's society is read", () => getMyCorporation(), 'GET corporation/myCorporation', undefined],
  ['two path values keep their order', () => publishBooth(9, 1), 'POST booth/publish/9/1', undefined],
  [
    "a profile's tab follows its query",
    () => getUserArticle({ page: 1 }, 0, 2),
    'POST userPersonal/getUserArticle/0/2',
    { page: 1 },
  ],
  ['goods move with their record', () => moveBoothGoodsMaster(goods, 0), 'POST boothGoodsMaster/move/0', goods],
  ['a list is sent as a list', () => confirmBoothOrder([1, 2], 8), 'POST boothOrder/confirm/8', [1, 2]],
  ['home tags are wrapped', () => setUserTag('[]'), 'POST userHome/setUserTag', { tag: '[]' }],
])('%s', (_, call, address, data) => {
  // Needs no `await`: `request` is called before the function returns.
  void call()
  const [method, action] = address.split(' ')
  // Undefined fields count as absent in this comparison. That is why the GET rows pass, though
  // `get` sets `params` and not `data`.
  expect(request).toHaveBeenCalledExactlyOnceWith({ url: `/v1/system/${action}`, method, data, timeout: 30_000 })
})

test('what is read by a record has it in the query', () => {
  // The null is still in `params` here, because `client` hands the record on as it is.
  void get('grouponOrder/selectByUser', { page: 1, status: null })
  expect(request).toHaveBeenCalledExactlyOnceWith({
    url: '/v1/system/grouponOrder/selectByUser',
    method: 'GET',
    params: { page: 1, status: null },
    timeout: 30_000,
  })
})

test('an id from outside never turns one call into another', () => {
  void getOtherUserInfo('../../userOperate/attention/9?a=1#b')
  // Slashes, `?`, `=` and `#` are encoded, so the whole text stays one path segment.
  expect(request.mock.lastCall![0].url).toBe(
    '/v1/system/user/getOtherUserInfo/..%2F..%2FuserOperate%2Fattention%2F9%3Fa%3D1%23b',
  )
  // These ids throw while the address is built, so the count below remains at the one call made
  // above.
  for (const id of ['', '.', '..']) expect(() => getOtherUserInfo(id)).toThrow()
  expect(request).toHaveBeenCalledOnce()
})
