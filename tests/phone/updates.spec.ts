import { createPrivateKey } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { cp, readdir, readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { signPackage } from '../../server/core/signPackage'
import { zip, zipFolder } from '../../server/core/zip'
import { packagePrivateKey } from '../../server/devKeys'
import { updates } from '../../server/world/updates'
import { signatureHeader } from '../../src/platform/packageSignature'
import { button, me, pause, says, topButton } from '../support/steps'
import { memoryFiles, type MemoryFiles } from './memoryFiles'
import { refuseFiles, Refusal } from './refusal'
import { phoneBuild } from './shell'
import { expect, test as base } from './test'

interface Update {
  version: string
  content: Uint8Array
  signature?: string
  extension?: 'wgt' | 'apk'
}

const test = base.extend<{ offer: (update: Update) => void }>({
  /** Makes an update the latest, from a server of its own. */
  offer: async ({ server }, use) => {
    let offered: Update
    const files = createServer((_, answer) => {
      answer.writeHead(200, offered.signature ? { [signatureHeader]: offered.signature } : {}).end(offered.content)
    })
    await new Promise<void>((resolve) => files.listen(0, resolve))
    const url = `http://127.0.0.1:${(files.address() as AddressInfo).port}/app`
    await use((update) => {
      offered = update
      const address = `${url}.${update.extension ?? 'wgt'}`
      server.db(updates).add({ version: update.version, androidUrl: address, iosUrl: address, forceUpdate: 1 })
    })
    files.closeAllConnections()
    files.close()
  },
})

const key = createPrivateKey({ key: packagePrivateKey, format: 'jwk' })
const signed = (version: string, content: Uint8Array): Update => ({
  version,
  content,
  signature: signPackage(content, key),
})

const packed = (version: string, files: Record<string, string>) =>
  signed(version, zip({ 'manifest.json': JSON.stringify({ version }), ...files }))

const { version: buildVersion } = JSON.parse(readFileSync('package.json', 'utf8'))

/** The phone build, as it would be with another version. */
async function nextBuild(version: string, folder: string) {
  await cp(phoneBuild, folder, { recursive: true })
  for (const name of await readdir(folder, { recursive: true })) {
    const path = join(folder, name)
    const text = /\.js(on)?$/.test(name) ? await readFile(path, 'utf8') : ''
    if (text.includes(buildVersion)) await writeFile(path, text.replaceAll(buildVersion, version))
  }
  return signed(version, zipFolder(folder))
}

const foldersOf = (files: MemoryFiles) =>
  new Set(files.paths().flatMap((path) => /ionic_built_snapshots\/(\d+)/.exec(path)?.[1] ?? []))

for (const platform of ['android', 'ios'] as const) {
  test(`an update runs after the restart on ${platform}, and stays; a broken one is gone with the next start`, async ({
    startPhone,
    offer,
  }, info) => {
    const start = async (files?: MemoryFiles) => {
      const phone = await startPhone({ platform, files, as: me })
      const version = async (text: string) => {
        await phone.open('/pages/Setting/index')
        await expect(phone.page.getByText(`当前版本 V${text}`)).toBeVisible()
      }
      const update = async () => {
        await topButton(phone.page, '立即下载更新').click()
        await button(phone.page, '立即重启').click()
      }
      return { ...phone, version, update }
    }

    offer(await nextBuild('1.3.0', info.outputPath('1.3.0')))
    const first = await start()
    await first.update()
    await expect.poll(() => first.shell.of('WebView.persistServerBasePath').length).toBe(1)
    await first.version('1.3.0')
    await expect(button(first.page, '立即下载更新')).toHaveCount(0)
    await first.context.close()

    offer(packed('1.4.0', { 'index.html': '<h1>broken</h1>' }))
    const second = await start(first.shell.files)
    await second.version('1.3.0')
    await second.update()
    await expect(second.page.getByText('broken')).toBeVisible()
    expect(foldersOf(second.shell.files).size).toBe(2)
    await second.context.close()

    offer(await nextBuild('1.5.0', info.outputPath('1.5.0')))
    const third = await start(first.shell.files)
    await third.version('1.3.0')
    await expect.poll(() => foldersOf(third.shell.files).size).toBe(1)
    await third.update()
    await expect.poll(() => third.shell.of('WebView.persistServerBasePath').length).toBe(1)
    await third.context.close()

    for (const _ of ['first', 'second', 'third restart']) {
      const next = await start(first.shell.files)
      await next.version('1.5.0')
      await expect.poll(() => foldersOf(next.shell.files).size).toBe(1)
      await next.context.close()
    }
  })
}

test('a package that is not signed, holds no app, is another version or would write elsewhere is refused', async ({
  startPhone,
  offer,
}) => {
  const app = { 'index.html': '<h1>foreign</h1>' }
  offer({ version: '1.3.0', content: zip(app) })
  const { page, shell } = await startPhone({ as: me })
  const older = { ...packed('1.2.0', app), version: '1.3.0' }
  const elsewhere = packed('1.3.0', { ...app, '../../storage/token': '"foreign"' })
  for (const next of [packed('1.3.0', { 'app.js': '' }), signed('1.3.0', zip(app)), older, elsewhere]) {
    await button(page, '立即下载更新').click()
    await says(page, '更新失败，请稍后重试')
    offer(next)
  }
  await button(page, '立即下载更新').click()
  await says(page, '更新失败，请稍后重试')
  expect(foldersOf(shell.files).size).toBe(0)
})

test('a slow phone restarts only when the whole update lies there, also beside an old one that stays', async ({
  startPhone,
  offer,
}) => {
  offer(packed('1.3.0', { 'index.html': '<script src="app.js"></script>', 'app.js': 'document.write("whole")' }))
  const files = memoryFiles()
  files.methods.mkdir!({ path: 'ionic_built_snapshots/1', directory: 'LIBRARY_NO_CLOUD', recursive: true })
  const answers = { 'Filesystem.rmdir': () => Promise.reject(new Refusal('Operation not permitted')) }
  const { page, shell } = await startPhone({ as: me, files, answers })
  let finish = () => {}
  const mayCome = new Promise<void>((resolve) => (finish = resolve))
  // The others make the folder for it.
  const isLast = ({ path }: { path?: string }) => path?.endsWith('/index.html')
  shell.answers['Filesystem.writeFile'] = async (file) => {
    if (isLast(file)) await mayCome
    return shell.files.methods.writeFile!(file)
  }
  await button(page, '立即下载更新').click()
  await expect.poll(() => shell.of('Filesystem.writeFile').some(isLast)).toBe(true)
  await pause(page, 1000)
  await expect(button(page, '立即重启')).toHaveCount(0)
  finish()
  await button(page, '立即重启').click()
  await expect(page.getByText('whole')).toBeVisible()
})

test("an Android package goes to the system's installer, also where the app may see no files", async ({
  startPhone,
  offer,
}) => {
  const content = zip({ 'AndroidManifest.xml': '' })
  offer({ version: '1.3.0', content, extension: 'apk' })
  const { page, shell } = await startPhone({ as: me })
  const opened = () => shell.of('PelluDocuments.open')
  await button(page, '立即下载更新').click()
  await expect.poll(() => opened().length).toBe(1)
  expect(shell.files.has(opened()[0]!.path)).toBe(true)

  shell.answers['FileTransfer.downloadFile'] = refuseFiles
  await button(page, '立即下载更新').click()
  await expect.poll(() => opened().length).toBe(2)
  expect(shell.files.take(opened()[1]!.path).equals(content)).toBe(true)
})
