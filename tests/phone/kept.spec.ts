import { sendPrivateMessage } from '../../server/chat/rules'
import { people } from '../../server/world/people'
import { button, che, connected, me, says } from '../support/steps'
import type { MemoryFiles } from './memoryFiles'
import { expect, test } from './test'

/** What the app's storage holds on the phone's disk; an empty text for nothing. */
function onDisk(files: MemoryFiles, key: string) {
  const path = files.paths().find((one) => one.endsWith(`/storage/${key}`))
  return path ? files.find(path)!.toString() : ''
}

test('a phone that never opened its list of chats has one without a network, too', async ({ startPhone, server }) => {
  const { page, shell } = await startPhone({ as: me })
  await connected(server, 1)
  sendPrivateMessage(server, server.db(people).find(che.id)!, 1, JSON.stringify({ type: 'text', content: '在吗' }))
  await expect.poll(() => onDisk(shell.files, 'QVN_chat_messages')).toContain('在吗')

  await shell.setOffline(true)
  await page.reload()
  await page.locator('.tab-bar').last().getByText('消息').click()
  const row = page.locator('.swipe-row', { hasText: che.name })
  await expect(row).toContainText('在吗')

  // Raw touches ask nobody whether the page takes them yet.
  await expect(page.locator('.arriving')).toHaveCount(0)
  const { x, y } = (await row.boundingBox())!
  await page.mouse.move(x + 300, y + 30)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 30, { steps: 5 })
  await page.mouse.up()
  await button(page, '删除').click()
  await button(page, '确定').click()
  await says(page, '网络中断')
  await expect(row).toContainText('在吗')
})
