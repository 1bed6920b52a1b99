import type { FileChooser, Locator, Page } from '@playwright/test'
import sharp from 'sharp'
import { encode } from 'uqr'
import type { RunningServer } from '../server'
import { files } from '../server/world/files'
import { film, namesPlace, photo as photoOfHome } from './support/camera'
import { button, fileOnDisk, says } from './support/steps'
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
  await expect.poll(() => choosers.length).toBeGreaterThan(0)
  await choosers[0]!.setFiles(fileOnDisk('photo.jpg', await photo()))
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  expect(choosers).toHaveLength(1)
  const { file } = server.requests.of('file/upload/0')[0]!.body as { file: File }
  expect(file.size).toBeLessThan(limit / 2)
})

test('a face is cut out as a small photo on white, and a code in it can still be read', async ({
  openPhone,
  server,
}) => {
  // A small code amid the screenshot of a large phone, black on a clear ground.
  const { data: code, size } = encode('https://qr.example.com/fkx12345abcdefghijk', { border: 0 })
  const square = 12
  const edge = (1290 - size * square) / 2
  const squares = code.flatMap((row, y) => row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : ''))).join('')
  const drawn = `<path d="${squares}" transform="translate(${edge} ${edge + 753}) scale(${square})"/>`
  const screenshot = await sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="1290" height="2796">${drawn}</svg>`),
  )
    .png()
    .toBuffer()

  const page = await openPhone({ as: '13800138000', address: '/pages/profile/EditProfile' })
  await pick(page, page.getByRole('button', { name: '头像' }), 'screenshot.png', screenshot)
  await button(page, '完成').click()
  await expect.poll(() => saved(server)).toHaveLength(1)
  const face = sharp(saved(server)[0])
  expect(await face.metadata()).toMatchObject({ format: 'jpeg', width: 720, height: 720 })
  const grey = await face.greyscale().raw().toBuffer()
  expect(grey[0]).toBe(255)
  const at = (place: number) => Math.floor(((edge + (place + 0.5) * square) * 720) / 1290)
  expect(code.map((row, y) => row.map((_, x) => grey[at(y) * 720 + at(x)]! < 128))).toEqual(code)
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

const leader = '13800138003'
const newPost = '/pages/release/release?Entrance=RE_MEN&type='

async function pick(page: Page, opener: Locator, name: string, content: Buffer) {
  const chooser = page.waitForEvent('filechooser')
  await opener.click()
  await (await chooser).setFiles(fileOnDisk(name, content))
}

const saved = (server: RunningServer) =>
  server
    .db(files)
    .filter(() => true)
    .map(({ bytes }) => Buffer.from(bytes))

async function publish(page: Page) {
  await page.getByPlaceholder('添加标题').fill('返图')
  await page.getByPlaceholder('添加正文').fill('今天的光太好了')
  await button(page, '发布动态').click()
  await expect(page).toHaveURL(/pages\/article\//)
}

test('what is posted, commented and sold tells nobody where it was taken, and stands upright', async ({
  openPhone,
  server,
}) => {
  const content = await photoOfHome()
  const page = await openPhone({ as: leader, address: `${newPost}image` })
  await pick(page, button(page, '添加图片'), 'photo.jpg', content)
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await publish(page)
  await page.getByRole('button', { name: '写写评论~' }).last().click()
  await pick(page, button(page, '图片'), 'photo.jpg', content)
  await expect.poll(() => saved(server)).toHaveLength(2)

  await page.goto('/#/pages/GroupCommodity/index?groupId=1')
  await pick(page, button(page, '商品图片').first(), 'photo.jpg', content)
  await expect.poll(() => saved(server)).toHaveLength(3)

  await page.goto('/#/pages/EditGrop/index?groupId=1')
  const editor = page.getByLabel('图文详情')
  await expect(editor).toHaveAttribute('contenteditable', 'true')
  await editor.focus()
  const pasted = `data:image/jpeg;base64,${content.toString('base64')}`
  await page.evaluate((address) => document.execCommand('insertHTML', false, `<img src="${address}">`), pasted)
  await expect.poll(() => saved(server)).toHaveLength(4)
  for (const picture of saved(server)) {
    expect(namesPlace(picture)).toBe(false)
    expect((await sharp(picture).metadata()).autoOrient).toEqual({ width: 60, height: 90 })
  }
})

test('a posted video tells nobody where it was taken, and plays', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${newPost}video` })
  await pick(page, button(page, '添加视频'), 'film.mp4', film())
  await expect(button(page, '播放视频')).toBeVisible()
  await publish(page)
  await expect
    .poll(() => page.locator('video').evaluate((player: HTMLVideoElement) => player.currentTime))
    .toBeGreaterThan(0)
  expect(namesPlace(saved(server)[0]!)).toBe(false)
})

test('a picture that few phones can show goes up as one that all can, or not at all', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${newPost}image` })
  const unknown = Buffer.from('\0\0\0\x18ftypheic\0\0\0\0mif1heic', 'latin1')
  await pick(page, button(page, '添加图片'), 'IMG_1.HEIC', unknown)
  await says(page, '这张图片无法显示，请换一张')
  expect(saved(server)).toEqual([])
  // This browser knows another one of the same family.
  const known = await sharp(await photoOfHome())
    .avif()
    .toBuffer()
  await pick(page, button(page, '添加图片'), 'IMG_2.HEIC', known)
  await expect(button(page, '查看第1张图片')).toBeVisible()
  expect(await sharp(saved(server)[0]).metadata()).toMatchObject({ format: 'jpeg', width: 60, height: 90 })
})

test('a description takes the camera’s photos', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: '/pages/EditGrop/index?groupId=1' })
  await pick(page, button(page, '插入图片'), 'photo.jpg', await photo())
  await expect(page.getByLabel('图文详情').locator('img[src*="/app/files/"]')).toBeVisible()
  expect(saved(server)[0]!.length).toBeLessThan(limit)
})
