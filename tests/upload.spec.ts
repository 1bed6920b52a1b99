import type { FileChooser } from '@playwright/test'
import sharp from 'sharp'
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

/** As large as a camera makes it. */
const photo = () =>
  sharp({
    create: {
      width: 1500,
      height: 2000,
      channels: 3,
      background: '#000',
      noise: { type: 'gaussian', mean: 128, sigma: 40 },
    },
  })
    .jpeg({ quality: 95 })
    .toBuffer()

test('a double tap opens one chooser, and a proof or a report goes up as a phone shows it', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/Feedback/index' })
  const choosers: FileChooser[] = []
  page.on('filechooser', (chooser) => choosers.push(chooser))
  await page.getByRole('button', { name: '添加图片' }).dblclick()
  await page.waitForTimeout(500)
  expect(choosers).toHaveLength(1)
  await choosers[0]!.setFiles(fileOnDisk('photo.jpg', await photo()))
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  const { file } = server.requests.of('file/upload/0')[0]!.body as { file: File }
  expect(file.size).toBeLessThan(limit / 2)
})

test('a photo of the camera is made smaller before its size counts', async ({ openPhone, server }) => {
  const buffer = await photo()
  expect(buffer.length).toBeGreaterThan(limit)
  const page = await openPhone({ as: '13800138000', address: '/pages/message/index' })
  await page.getByRole('button', { name: '发起聊天' }).click()
  await page.getByRole('button', { name: '创建群聊' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '群头像' }).click()
  await (await chooser).setFiles(fileOnDisk('photo.jpg', buffer))
  await expect.poll(() => server.requests.of('file/upload/0')).toHaveLength(1)
})
