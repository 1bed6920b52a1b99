import { beforeEach, expect, test, vi } from 'vitest'
import { phoneBackend } from '../../src/platform/storage/phoneBackend'
import { memoryFiles, type MemoryFiles } from './memoryFiles'

const phone = vi.hoisted(() => ({ platform: 'android' as 'android' | 'ios', files: {} as MemoryFiles }))
vi.mock('../../src/platform/device', () => ({ platformName: () => phone.platform }))
vi.mock('@capacitor/filesystem', async (original) => ({
  ...(await original<object>()),
  Filesystem: new Proxy({} as MemoryFiles['methods'], {
    get: (_, method: string) => async (options: object) => phone.files.methods[method]!(options),
  }),
}))

function usePhone(platform: typeof phone.platform) {
  Object.assign(phone, { platform, files: memoryFiles(platform) })
}
beforeEach(() => usePhone('android'))

const stored = async () => Object.fromEntries(await (await phoneBackend()).readAll())

/** The phone dies at one of its steps, and starts again. */
async function dieAt(method: string, text: string | null, meanwhile?: (options: Record<string, any>) => void) {
  const { methods } = phone.files
  const whole = methods[method]!
  const died = new Promise<void>((resolve) => {
    methods[method] = (options) => {
      meanwhile?.(options)
      resolve()
      return new Promise(() => {})
    }
  })
  void (await phoneBackend()).write([['token', text]])
  await died
  methods[method] = whole
}

test('a phone that dies while it stores a value has the old or the new one', async () => {
  await (await phoneBackend()).write([['token', '"old"']])
  const { methods } = phone.files
  const writeFile = methods.writeFile!
  await dieAt('writeFile', '"newer"', (file) => writeFile({ ...file, data: '"new' }))
  expect(await stored()).toEqual({ token: '"old"' })

  await dieAt('rename', '"new"', ({ to: path, directory }) => methods.deleteFile!({ path, directory }))
  expect(await stored()).toEqual({ token: '"new"' })
  await dieAt('writeFile', '"newer"', (file) => writeFile({ ...file, data: '"new' }))
  expect(await stored()).toEqual({ token: '"new"' })
})

test('an iPhone that died within a letter of a new value still has all others', async () => {
  usePhone('ios')
  await (await phoneBackend()).write([['userInfo', '{}']])
  const writeFile = phone.files.methods.writeFile!
  const half = Buffer.from('"林').subarray(0, 2).toString('base64')
  await dieAt('writeFile', '"林小满"', (file) => writeFile({ ...file, data: half, encoding: undefined }))
  expect(await stored()).toEqual({ userInfo: '{}' })
})

test('a login that has ended does not come back from a half-finished change', async () => {
  await (await phoneBackend()).write([['token', '"old"']])
  await dieAt('rename', '"new"')
  await (await phoneBackend()).write([['token', null]])
  expect(await stored()).toEqual({})
})

test('an iPhone keeps what is stored out of its backup, also what an older app has left there', async () => {
  usePhone('ios')
  const { methods, paths, pathOf } = phone.files
  const older = { directory: 'DATA', encoding: 'utf8', recursive: true }
  methods.writeFile!({ ...older, path: 'storage/token', data: '"old"' })
  methods.writeFile!({ ...older, path: 'storage/userInfo', data: '{}' })
  expect(await stored()).toEqual({ token: '"old"', userInfo: '{}' })
  await (await phoneBackend()).write([['token', '"new"']])
  expect(await stored()).toEqual({ token: '"new"', userInfo: '{}' })
  expect(paths().filter((path) => !path.startsWith(pathOf('', 'LIBRARY_NO_CLOUD')))).toEqual([])
})
