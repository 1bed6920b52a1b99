import { fileOnDisk } from './support/steps'
import { expect, test } from './support/test'

const limit = 2 * 1024 * 1024

test('a single picture is checked before anything is sent', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/profile/EditProfile' })
  const choose = async (name: string, size: number) => {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '头像' }).click()
    await (await chooser).setFiles(fileOnDisk(name, Buffer.alloc(size)))
  }
  await choose('photo.png', limit + 1)
  await expect(page.getByText('图片大小不能超过 2M')).toBeVisible()
  await choose('photo.Png', 10)
  await expect(page.getByText('请上传png或jpg,jpeg格式的图片')).toBeVisible()
  expect(server.requests.of('file/upload/0')).toEqual([])
})
