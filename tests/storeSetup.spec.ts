/*
 * Drives the app in a browser through the setting up of stores, from an empty form to drafts,
 * templates, helpers and deletion, against a running server. The tests hold that server too: they
 * read and change its rows directly, so a page can be shown what another phone did meanwhile.
 * Faults are laid before the tap whose request should meet them, and make a call fail, lag, or
 * lose its answer. After the taps, the tests wait for a message or an address and then compare the
 * rows and the recorded requests.
 */
import type { Page } from '@playwright/test'
import { postageTemplates, templatesOf } from '../server/commerce/freight'
import { storeGoods } from '../server/store/goods'
import { adminsOf } from '../server/store/staff'
import { storeNamed, stores } from '../server/store/stores'
import { personNamed } from '../server/world/people'
import { storeState } from '../src/utils/codes'
import {
  addPicture,
  button,
  endLoginAt,
  fillPassword,
  me,
  pause,
  says,
  sellFirstGoods,
  topButton,
} from './support/steps'
import { expect, test } from './support/test'

/**
 * Takes the last match because pages beneath stay in the document: the same label may exist on a
 * covered page, and the last one belongs to the page on top.
 */
const fill = (page: Page, label: string, text: string) => page.getByLabel(label).last().fill(text)
/** A row of settings, which reads as its name and its value. */
const cell = (page: Page, name: string) => page.locator('.cell-row', { hasText: name }).last()

/** From the form over the goods. A covered page keeps its buttons: each page must have come. */
async function goToSettings(page: Page) {
  await topButton(page, '下一步').click()
  // Both pages have a button called 下一步. Without this wait the second click could land on the form
  // again instead of on the goods page.
  await expect(button(page, '去添加商品')).toBeVisible()
  await topButton(page, '下一步').click()
  await expect(page).toHaveURL(/GroupSettings/)
}

test('one tap asks for all that has failed on a page', async ({ openPhone, server }) => {
  // Breaks the given calls before the page opens, so that its first load fails on them, and then
  // taps the reload button a single time. The faults set no `times` and must be spent by that
  // first load, or the reload would fail as well.
  const openWithout = async (address: string, paths: string[]) => {
    for (const path of paths) server.faults.add({ path, message: '系统繁忙' })
    const page = await openPhone({ as: me, address })
    await button(page, '重新加载').click()
    return page
  }
  const ownStores = ['personalStore/selectManagerList', 'personalStore/selectStatisticData']
  // Two calls fail here, and one tap has to repeat both: the store's name needs the list, and the
  // head must be rid of its dash.
  const center = await openWithout('/pages/StoreBackend/index', ownStores)
  await expect(center.getByText('小满的谷子铺')).toBeVisible()
  await expect(center.locator('.center-head')).not.toContainText('–')

  const { id } = storeNamed(server.db, '小满的谷子铺')
  const admins = `/pages/StoreProducts/StoreManagement?shopId=${id}`
  const page = await openWithout(admins, ['chatFriend/selectChatFriendList', 'personalStoreAdmin/selectList'])
  await expect(button(page, '已添加').first()).toBeVisible()
})

test('a store opens in one evening, with a freight template made on the way, and once', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  // Must be pushed before the answers are dropped further down, since a dropped answer makes the
  // browser report this error.
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  // The count beforehand lets `slice(before)` pick out what this test added, whatever stores the
  // sample data holds.
  const before = server.db(stores).all().length
  const page = await openPhone({ as: '13800138005', address: '/pages/StoreBackend/index' })
  await button(page, '创建店铺').click()
  // Goes on too early on purpose, three times. The form names one missing thing at a time: first
  // the title, then a picture, then the category.
  await topButton(page, '下一步').click()
  await says(page, '请填写标题')
  await page.getByPlaceholder('添加标题').fill('阿圆的圆圆屋')
  await topButton(page, '下一步').click()
  await says(page, '请上传至少一张图片')
  await addPicture(page, '添加图片')
  // The picture has to be in the form before the next tap, or the message would still ask for one.
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  await topButton(page, '下一步').click()
  await says(page, '请选择所属分类')
  await button(page, '所属分类').click()
  await page.getByRole('radio', { name: '徽章吧唧' }).click()
  await button(page, '确认').click()
  await expect(button(page, '徽章吧唧')).toBeVisible()
  server.faults.add({ path: 'personalStore/insert', delay: 800 })
  // The insert takes 800 ms longer, so the second click falls while the first is unanswered. Two
  // inserts would show at the end as two rows where one is expected.
  await topButton(page, '下一步').dblclick()

  await topButton(page, '去添加商品').click()
  await pause(page)
  await topButton(page, '添加商品').click()
  await sellFirstGoods(page, { name: '圆圆徽章', price: '18', stock: '20' })
  await topButton(page, '下一步').click()

  // Creating is tried again after each setting: the first refusal is for the missing payment
  // method, the second for the missing freight template.
  await topButton(page, '创建店铺').click()
  await says(page, '请选择收款方式')
  await cell(page, '收款方式').click()
  await page.getByRole('radio', { name: '平台收款' }).click()
  await topButton(page, '确定').click()
  await topButton(page, '创建店铺').click()
  await says(page, '请选择邮费模板')
  await cell(page, '邮费模板').click()
  await button(page, '+新增模板').click()
  await fill(page, '模板名称', '全国')
  await fill(page, '运费', '8')
  await page
    .getByRole('button', { name: /^省市区/ })
    .first()
    .click()
  await page.getByRole('checkbox', { name: '全选' }).click()
  await topButton(page, '确定').click()
  await topButton(page, '保存').click()
  // A template that was just saved is not yet the store's: it has to be picked from the list and
  // confirmed.
  await page.getByRole('radio', { name: '全国' }).click()
  await topButton(page, '确定').click()
  await expect(cell(page, '邮费模板')).toContainText('已设置')

  // It has opened, though nobody was told.
  server.faults.add({ path: 'personalStore/publish', drop: 'answer', times: Infinity })
  // Every answer to the publish is lost, so a repeat would not bring news either. Reading the
  // store still works, which leaves the page a way to learn that it is open.
  await topButton(page, '创建店铺').click()
  await expect(page).toHaveURL(/StoreOrderdetails/)
  await says(page, '发布成功')
  const created = server.db(stores).all().slice(before)
  // The expected list has one entry, and its length is compared too, so a second store would fail
  // here.
  expect(created).toMatchObject([{ name: '阿圆的圆圆屋', status: 1, paymentType: 1 }])
  // Prices are typed in yuan and kept in cents: '18' becomes 1800. The stock stays a plain number.
  expect(server.db(storeGoods).filter(({ shopId }) => shopId === created[0]!.id)).toMatchObject([
    { name: '圆圆徽章', price: 1800, residue: 20, status: 1 },
  ])
})

test('a draft keeps its settings through a refusal and a step back, and is left once', async ({
  openPhone,
  server,
}) => {
  const draft = storeNamed(server.db, '旧票根和旧邮票')
  const template = templatesOf(server.db, draft.ownerId).find(({ name }) => name === '按件')!
  // Takes the id out of the copy, so that the table gives the new row its own. The other name
  // tells the two templates apart on the page, where this one will be deleted.
  const { id: _id, ...former } = { ...template, name: '旧的' }
  const { id: postageTemplate } = server.db(postageTemplates).add(former)
  // Changes the row itself, not a copy, so the page finds a draft with its settings already made.
  // The same object later shows what the server did to it.
  Object.assign(draft, { typeId: 4, paymentType: 0, payTypeOne: '/app/files/code.png', postageTemplate })
  // The types come late, then not at all: the chip has its name as soon as there is one.
  server.faults.add({ path: 'personalStoreType/select', delay: 900 })
  const page = await openPhone({ as: me, address: '/pages/CreateStore/draftbox' })
  await page.locator('.content-list-item', { hasText: draft.name }).getByRole('button', { name: '继续编辑' }).click()
  await expect(button(page, '明信片')).toBeVisible()
  await goToSettings(page)

  await cell(page, '下单进群').click()
  await page.getByRole('radio', { name: '下单后进入群聊' }).click()
  await expect(cell(page, '邮费模板')).toContainText('已设置')
  await cell(page, '邮费模板').click()
  await button(page, '删除旧的').click()
  await topButton(page, '确定').click()
  await says(page, '删除成功')
  // Deleting a template that a draft uses is allowed and empties the draft's reference. For the
  // store in the later test with the long id it is refused.
  expect(draft.postageTemplate).toBeUndefined()
  // Leaves the list without a choice. The settings page beneath had read 已设置 and must now notice
  // that its template is gone.
  await page.goBack()
  await expect(cell(page, '邮费模板')).toContainText('未设置')
  await cell(page, '邮费模板').click()
  await page.getByRole('radio', { name: '按件' }).click()
  await topButton(page, '确定').click()
  server.faults.add({ path: 'personalStore/publish', message: '系统繁忙' })
  await topButton(page, '创建店铺').click()
  await says(page, '系统繁忙')
  // Two steps back, over the goods to the form, to change the title there. Coming forward again
  // must not lose the settings made before the refusal.
  await page.goBack()
  await expect(page).toHaveURL(/StoreProducts\/index/)
  await page.goBack()
  await page.getByPlaceholder('添加标题').fill('旧票根')
  await goToSettings(page)
  // What must survive: the payment set at the start, the group chat chosen on the page, and the
  // second template, whose id is kept as text.
  const kept = {
    paymentType: 0,
    payTypeOne: '/app/files/code.png',
    shopChatGroupType: 1,
    postageTemplate: String(template.id),
  }
  await expect(cell(page, '下单进群')).toContainText('已设置')
  expect(server.db(stores).find(draft.id)).toMatchObject({ name: '旧票根', status: 0, ...kept })

  // The refused publish is already among the requests, so the later check compares with this count
  // and not with zero.
  const publishes = server.requests.of('personalStore/publish').length
  await topButton(page, '存草稿').click()
  // `force` skips Playwright's wait for a button that can be clicked, so both taps fall right
  // after the first 存草稿. Neither may send anything: one draft is saved and no further publish goes
  // out.
  await topButton(page, '创建店铺').click({ force: true })
  await topButton(page, '存草稿').click({ force: true })
  await says(page, '保存成功')
  // Four pages back; here only three lie beneath.
  await expect(page).toHaveURL(/draftbox/)
  expect(server.requests.of('personalStore/saveDraft')).toHaveLength(1)
  expect(server.requests.of('personalStore/publish')).toHaveLength(publishes)
  expect(server.db(stores).find(draft.id)).toMatchObject({ status: 0, ...kept })
})

test('a store that has opened without anybody hearing of it becomes no draft again', async ({ openPhone, server }) => {
  const store = storeNamed(server.db, '收纳册配件')
  const [template] = templatesOf(server.db, store.ownerId)
  // Gives the draft what publishing asks for, so the test can start on the settings page and skip
  // the form.
  Object.assign(store, { typeId: 4, paymentType: 1, postageTemplate: template!.id })
  const page = await openPhone({ as: me, address: `/pages/StoreProducts/GroupSettings?shopId=${store.id}` })
  // Holds the publish until `goOn` is called, and then loses its answer. In between, the test can
  // break the next call as well.
  const goOn = server.faults.hold({ path: 'personalStore/publish', drop: 'answer' })
  await button(page, '创建店铺').click()
  // Waits until the publish has reached the server. The fault for reading the store is laid after
  // that, and the answer is let go last.
  await expect.poll(() => server.requests.of('personalStore/publish').length).toBe(1)
  // Nor can the page look what became of it.
  server.faults.add({ path: 'personalStore/select', drop: true })
  goOn()
  await says(page, '网络中断')
  await page.getByText('下单进群').first().click()
  await page.getByRole('radio', { name: '下单后进入群聊' }).click()
  // The page still takes the store for a draft. The server has to refuse the save, and the page
  // then leads to the open store.
  await button(page, '存草稿').click()
  await says(page, '店铺已发布，刚才的修改没有保存')
  await expect(page).toHaveURL(/StoreOrderdetails/)
  expect(store.status).toBe(storeState.open)
})

test('a form whose store or types did not come makes no second store', async ({ openPhone, server }) => {
  const { id } = storeNamed(server.db, '收纳册配件')
  server.faults.add({ path: 'personalStore/select', message: '系统繁忙' })
  server.faults.add({ path: 'personalStoreType/select', message: '系统繁忙' })
  const page = await openPhone({ as: me, address: `/pages/CreateStore/index?shopId=${id}` })
  // With the store unread, the form offers no way on. Otherwise it could be sent like an empty one
  // and make a second store.
  await expect(button(page, '下一步')).toHaveCount(0)
  await page.getByRole('button', { name: /重试|重新/ }).click()
  await expect(page.getByPlaceholder('添加标题')).toHaveValue('收纳册配件')
  await button(page, '所属分类').click()
  await page.getByRole('radio', { name: '生活杂货' }).click()
  await button(page, '确认').click()
  await button(page, '下一步').click()
  // The doubled backslash leaves `\?` in the pattern, a literal question mark. The same id in the
  // address shows that the old store went on.
  await expect(page).toHaveURL(new RegExp(`StoreProducts/index\\?shopId=${id}`))
  expect(server.requests.of('personalStore/insert')).toEqual([])
})

test('a store that was being written when the login ended is there again, and one', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/CreateStore/index' })
  const title = page.getByPlaceholder('添加标题')
  await title.fill('半夜开的店')
  await addPicture(page, '添加图片')
  await button(page, '所属分类').click()
  await page.getByRole('radio', { name: '徽章吧唧' }).click()
  await button(page, '确认').click()
  // This step already writes the store, under its first title. What follows must therefore change
  // that row and not add another.
  await button(page, '下一步').click()
  await expect(page).toHaveURL(/StoreProducts/)
  await page.goBack()
  await title.fill('清晨开的店')

  endLoginAt(server, 'personalStore/saveDraft')
  await button(page, '存草稿').click()
  await button(page, '确定').click()
  await fillPassword(page)
  await button(page, '立即登录').click()
  // The new title had not been saved when the login ended, so it has to come from what the app
  // itself kept over the sign-in.
  await expect(title).toHaveValue('清晨开的店')
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await button(page, '存草稿').click()
  await says(page, '保存成功')
  // Both titles end in 开的店, so a leftover 半夜开的店 beside the renamed store would be found as well
  // and fail the check.
  expect(server.db(stores).filter(({ name }) => name.endsWith('开的店'))).toMatchObject([{ name: '清晨开的店' }])
})

test('the template with the long id is kept, guarded while it is used, and can be given up', async ({
  openPhone,
  server,
}) => {
  const store = storeNamed(server.db, '旧书角')
  // Far above 9007199254740991, the largest integer a JavaScript number holds exactly. Read as a
  // number its last digits would change, and the page would neither find its template nor save the
  // same id.
  const templateId = '1934567890123456789'
  const page = await openPhone({ as: me, address: `/pages/EditStore/index?shopId=${store.id}` })
  const chosen = page.getByRole('radio', { name: '江浙沪' })
  await cell(page, '邮费模板').click()
  await expect(chosen).toBeChecked()
  await topButton(page, '确定').click()
  // What another phone wrote meanwhile stays.
  store.notice = '新公告'
  await page.getByPlaceholder('添加标题').fill('旧书角（二楼）')
  await topButton(page, '保存修改').click()
  await says(page, '保存成功')
  expect(server.db(stores).find(store.id)).toMatchObject({ name: '旧书角（二楼）', notice: '新公告' })
  expect(store.postageTemplate).toBe(templateId)
  await expect(page).not.toHaveURL(/EditStore/)

  await page.goto(`/#/pages/EditStore/index?shopId=${store.id}`)
  await cell(page, '邮费模板').click()
  await page.getByRole('button', { name: '删除江浙沪' }).click()
  await topButton(page, '确定').click()
  await says(page, '该模板正在使用，不能删除')
  // A second tap on the chosen template takes the choice back. The page allows that, but saving
  // the store without a template is refused.
  await chosen.click()
  await topButton(page, '确定').click()
  await expect(cell(page, '邮费模板')).toContainText('未设置')
  await topButton(page, '保存修改').click()
  await says(page, '请选择运费模板')
})

test('drafts that are deleted one by one bring up the last, and what was published since stays', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/CreateStore/draftbox' })
  const rows = page.locator('.content-list-item')
  await expect(rows).toHaveCount(11)
  const published = server.db(stores).find(storeNamed(server.db, '收纳册配件').id)!
  // Publishes the store behind the page's back: the list still shows it as a draft with a delete
  // button.
  published.status = storeState.open
  await rows.filter({ hasText: published.name }).getByRole('button', { name: '删除' }).click()
  await topButton(page, '确定').click()
  await says(page, '店铺已发布')
  expect(server.db(stores).find(published.id)).toBe(published)
  for (let left = 10; left > 1; left--) {
    // Waits for the row to go before the next tap, or `first()` could still be the one just
    // deleted. The published store has left the list too, so the loop runs from 10 down to 2, nine
    // deletions, and one draft remains.
    await expect(rows).toHaveCount(left)
    await rows.first().getByRole('button', { name: '删除' }).click()
    await topButton(page, '确定').click()
  }
  await expect(rows).toContainText('冬天再开的明信片店')
})

test('an owner gives rights and takes them back', async ({ openPhone, server }) => {
  const { id } = storeNamed(server.db, '旧书角')
  const { id: helperId } = personNamed(server.db, '小明明')
  const page = await openPhone({ as: me, address: `/pages/EditStore/index?shopId=${id}` })
  await cell(page, '管理员').click()
  await button(page, '添加管理员').click()
  const row = page.locator('li', { hasText: '小明明' })
  await row.getByRole('button', { name: '添加' }).click()
  await page.getByRole('checkbox', { name: '商品管理' }).click()
  await topButton(page, '确定').click()
  await says(page, '添加成功')
  expect(adminsOf(server.db, id)).toMatchObject([{ userId: helperId, auths: [0, 1] }])
  await page.locator('li', { hasText: '小鹿' }).getByRole('button', { name: '添加' }).click()
  // The rights ticked for the first helper must not be carried over to the next person. Going back
  // from here adds nobody, which the empty list at the end confirms.
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(0)
  await page.goBack()

  await row.getByRole('button', { name: '已添加' }).click()
  await topButton(page, '确定').click()
  await says(page, '移除成功')
  expect(adminsOf(server.db, id)).toEqual([])
})

test('figures that did not come are no zeros, and a deleted store leaves the back office', async ({
  openPhone,
  server,
}) => {
  const { id } = storeNamed(server.db, '毕业季小店')
  // A whole answer written by hand, so the sum is known: 1234.5 has to be shown as 1,234.50.
  const body = { code: 200, success: true, message: '', data: { orderUserNum: 3, totalAmount: 1234.5, orderNum: 4 } }
  server.faults.add({ path: 'personalStoreGoodsMaster/getStatisticData', message: '系统繁忙' })
  server.faults.add({ path: 'personalStoreOrder/selectStatisticData', body })
  const page = await openPhone({ as: me, address: `/pages/StoreManagement/StoreData?shopId=${id}` })
  // A figure whose call failed is left out, label and all, until the retry brings it.
  await expect(page.getByText('总库存', { exact: true })).toHaveCount(0)
  await page.getByRole('button', { name: /重试/ }).click()
  await expect(page.getByText('总库存', { exact: true })).toBeVisible()
  await expect(page.getByText('1,234.50')).toBeVisible()

  await page.goto('/#/pages/StoreBackend/index')
  const card = page.locator('article', { hasText: '毕业季小店' })
  await card.click()
  await expect(page).toHaveURL(/StoreManagement\/index/)
  // Removes the store while its own page is open. The list beneath still has its card and must
  // drop it on the way back.
  server.db(stores).remove(id)
  storeNamed(server.db, '旧书角').status = 2
  await page.goBack()
  await expect(card).toHaveCount(0)
  await expect(page.locator('article', { hasText: '旧书角' })).toContainText('营业中')
})

test('who is not known by name is shown the way before they type a store', async ({ openPhone }) => {
  const page = await openPhone({ as: '13800138014', address: '/pages/StoreBackend/index' })
  await button(page, '创建店铺').click()
  await button(page, '去认证').click()
  await expect(page).toHaveURL(/RealNameVerification/)
})
