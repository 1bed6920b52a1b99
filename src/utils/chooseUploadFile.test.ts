/*
 * Runs `chooseUploadFile` as on an iPhone, with both native pickers and the folder listing mocked.
 * By default both pickers fail as missing and the folders are empty, so each test overrides only
 * the step it is about. Together the tests follow the whole fallback: first picker, second picker,
 * then the sheet of found files.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { iosDocumentPickers, listFolder, type FolderEntry } from '@/platform/documents'
import { openSheet } from '@/platform/messages'
import { chooseUploadFile } from './chooseUploadFile'

vi.mock('@/platform/device', () => ({ platformName: () => 'ios' }))
vi.mock('@/platform/documents', () => ({ iosDocumentPickers: [vi.fn(), vi.fn()], listFolder: vi.fn() }))

const [first, second] = iosDocumentPickers.map((picker) => vi.mocked(picker)) as [
  ReturnType<typeof vi.fn>,
  ReturnType<typeof vi.fn>,
]
const missing = new Error('"PLDocumentPicker" plugin is not implemented on ios')
const entry = (name: string, modified: number, folder = false): FolderEntry => ({
  name,
  path: `file:///${name}`,
  size: 1,
  modified,
  folder,
})

// `clearAllMocks` forgets calls, not behaviour, so the defaults have to be set again for every
// test.
beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  first.mockRejectedValue(missing)
  second.mockRejectedValue(missing)
  vi.mocked(listFolder).mockResolvedValue([])
})

test('only a missing picker leads to the next one', async () => {
  second.mockResolvedValue({ localURL: 'file:///tmp/Goods.XLSX', size: '12' })
  expect(await chooseUploadFile()).toMatchObject({ fileName: 'Goods.XLSX', tempFile: { size: 12 }, platform: 'ios' })

  first.mockResolvedValue({ errCode: -2, errMsg: '已取消选择文件' })
  // The second picker would still answer with a file; only its earlier call is forgotten, so that
  // the next check counts afresh.
  second.mockClear()
  await expect(chooseUploadFile()).rejects.toThrow('已取消选择文件')
  expect(second).not.toHaveBeenCalled()
})

test('refuses other kinds of files', async () => {
  first.mockResolvedValue({ filePath: '/goods.csv' })
  await expect(chooseUploadFile()).rejects.toThrow('仅支持选择 .xlsx、.xls 文件')
  await expect(chooseUploadFile({ extension: [] })).resolves.toMatchObject({ fileName: 'goods.csv' })
})

test('without a picker it offers what lies in the app’s folders, the newest first', async () => {
  await expect(chooseUploadFile()).rejects.toThrow('未在应用下载或文档目录中找到.xlsx、.xls文件')

  vi.mocked(listFolder).mockImplementation(async (root, path) => {
    if (root === 'private') throw new Error('unreadable')
    if (root === 'documents') return path ? [entry('deep.xls', 3)] : [entry('orders', 0, true), entry('photo.png', 9)]
    return [entry('old.xlsx', 1), entry(`${'长'.repeat(45)}.xlsx`, 5)]
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const choice = chooseUploadFile()
  // The sheet opens only after all folders have been read, so there is nothing to choose from
  // before that.
  await vi.waitFor(() => expect(openSheet.value).toBeDefined())
  // The long name makes a label of 55 characters: 5 for "[下载] " and 37 of the name make 42, then
  // come the dots. `photo.png` is the newest but has the wrong extension.
  expect(openSheet.value!.items).toEqual([`[下载] ${'长'.repeat(37)}...`, '[文档] deep.xls', '[下载] old.xlsx'])
  openSheet.value!.choose(1)
  await expect(choice).resolves.toMatchObject({ filePath: 'file:///deep.xls', fileName: 'deep.xls' })
})
