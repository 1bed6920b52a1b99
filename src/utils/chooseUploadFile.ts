/*
 * Gets one document from the user and gives it back in one shape, whichever way it was found.
 * Android and the remaining platforms use a single chooser. iOS tries its native pickers in order
 * and, when none of them exists, lists matching files from the app's own folders in a sheet.
 * Extensions are normalised once at the start, and every later check relies on that form.
 * Cancelling, a wrong kind of file and an empty result all reject with a sentence for the user.
 */
import { platformName } from '@/platform/device'
import {
  chooseDocument,
  iosDocumentPickers,
  listFolder,
  type DocumentRoot,
  type FolderEntry,
  type PickedDocument,
} from '@/platform/documents'
import { chooseAction } from '@/platform/messages'
import { cutText } from './cutText'

interface DocumentChoice {
  /** Extensions that may be picked; an empty list takes every file. */
  extension?: string[]
  /**
   * Read on Android only; without it the chooser gets an empty list, and `extension` isn't applied
   * there.
   */
  mimeTypes?: string[]
  title?: string
  /**
   * Levels of subfolders searched below each root, 8 by default. Like `title` and `maxFileCount`,
   * it matters only for the folder list on iOS.
   */
  maxDepth?: number
  /**
   * Limits each root's search and then the merged list as well, 100 by default.
   */
  maxFileCount?: number
}

interface PickedFile {
  filePath: string
  fileName: string
  /** On Android: the same address as `filePath`. */
  uri?: string
  /** On iOS: where the file lies on the phone. */
  localFilePath?: string
  tempFile?: { name: string; path: string; size: number }
  platform?: 'android' | 'ios'
}

/** Lets the user pick one document. Rejects with the sentence to show; a cancelled choice holds "取消". */
export async function chooseUploadFile(choice: DocumentChoice = {}): Promise<PickedFile> {
  // The defaults stand in only for a list left out. An empty list stays empty and lets every file
  // through.
  const extensions = (choice.extension ?? ['.xlsx', '.xls']).map(normalised)
  const platform = platformName()
  if (platform === 'ios') return chooseOnIos(extensions, choice)
  // Android's chooser filters by kind, and not strictly; the import pages look at the name themselves.
  const file = await chooseDocument(platform === 'android' ? (choice.mimeTypes ?? []) : extensions)
  if (!file) throw new Error('已取消选择文件')
  const picked = pickedFile(file)
  return platform === 'android' ? { ...picked, uri: picked.filePath, platform } : picked
}

const pickedFile = ({ path, name, size }: { path: string; name: string; size: number }) => ({
  filePath: path,
  fileName: name,
  tempFile: { name, path, size },
})

const pickedOnIos = (file: Parameters<typeof pickedFile>[0]): PickedFile => ({
  ...pickedFile(file),
  localFilePath: file.path,
  platform: 'ios',
})

/**
 * Makes "XLSX " and ".xlsx" the same ".xlsx", since `matches` lowers the case of the file name
 * only.
 */
function normalised(extension: string) {
  const text = extension.trim().toLowerCase()
  return text.startsWith('.') ? text : `.${text}`
}

const matches = (name: string, extensions: string[]) =>
  !extensions.length || extensions.some((extension) => name.toLowerCase().endsWith(extension))

async function chooseOnIos(extensions: string[], choice: DocumentChoice): Promise<PickedFile> {
  for (const pick of iosDocumentPickers) {
    try {
      // The `await` has to stay inside the `try`, or a rejecting picker would skip the fallback.
      // Errors of `fromPicker` pass through the same `catch`: a cancelled choice or a wrong
      // extension doesn't read like a missing plugin and ends the loop.
      return fromPicker(await pick(extensions), extensions)
    } catch (error) {
      if (!isPluginMissing(error)) throw error
      console.log('iOS 文件选择方式不可用，尝试下一种')
    }
  }
  console.log('iOS 原生文件选择不可用，降级为沙盒文件选择')
  return chooseFromFolders(extensions, choice)
}

const missingPlugin = new RegExp(
  [
    '原生插件|自定义基座|not +found|not +installed|not +implemented|unimplemented',
    'is +not +a +function|is +not +an? +object|(null|undefined) +is +not|cannot +read +propert',
  ].join('|'),
  'i',
)

/** Told by the words, because every shell and every engine has its own error for it. */
function isPluginMissing(error: unknown) {
  // Anything can be thrown: `null` becomes an empty object so that destructuring works, and a bare
  // text has neither field and is tested by `String(error)`.
  const { message, errMsg } = (error ?? {}) as { message?: string; errMsg?: string }
  return missingPlugin.test(message || errMsg || String(error))
}

function fromPicker(answer: PickedDocument, extensions: string[]): PickedFile {
  const path = answer.filePath || answer.localURL
  if (answer.errCode || !path) {
    throw Object.assign(new Error(answer.errMsg || '选择文件失败'), { errCode: answer.errCode })
  }
  const name = answer.fileName || path.split('/').pop()!
  if (!matches(name, extensions)) throw new Error(`仅支持选择 ${extensions.join('、')} 文件`)
  // The size may come as a text: "12" becomes 12, and a missing or unreadable one 0.
  return pickedOnIos({ path, name, size: Number(answer.size) || 0 })
}

// The last resort on iOS: a list of what lies in the app's own folders.

const folders: [label: string, root: DocumentRoot][] = [
  ['下载', 'downloads'],
  ['文档', 'documents'],
  ['应用文档', 'private'],
]

async function chooseFromFolders(
  extensions: string[],
  { title = '选择表格文件', maxDepth = 8, maxFileCount = 100 }: DocumentChoice,
): Promise<PickedFile> {
  const found = await Promise.all(
    folders.map(async ([label, root]) => {
      const files = await findFiles(root, label, extensions, maxDepth, maxFileCount)
      return files.map((file) => ({ ...file, label: shortened(`[${label}] ${file.name}`) }))
    }),
  )
  // Three roots can bring up to 100 files each by default, so the merged list is sorted and cut
  // once more.
  const files = found
    .flat()
    .sort((a, b) => b.modified - a.modified)
    .slice(0, maxFileCount)
  if (!files.length) throw new Error(`未在应用下载或文档目录中找到${extensions.join('、') || '可上传'}文件`)

  const chosen = await chooseAction({ title, items: files.map(({ label }) => label), cancelText: '取消' })
  if (chosen === undefined) throw new Error('已取消选择文件')
  // The sheet answers with a position, as labels may be equal. `files` must therefore keep the
  // order in which its labels were handed over.
  return pickedOnIos(files[chosen]!)
}

async function findFiles(root: DocumentRoot, label: string, extensions: string[], depth: number, count: number) {
  const found: FolderEntry[] = []
  async function walk(path: string, level: number) {
    // An unreadable folder counts as empty, so the other folders still get their turn.
    const entries = await listFolder(root, path).catch((error): FolderEntry[] => {
      console.warn(`读取 iOS ${label}目录失败`, error)
      return []
    })
    for (const entry of entries) {
      // `found` is shared by all levels: once it is full, the outer loops stop here too after an
      // inner walk returns.
      if (found.length >= count) return
      if (entry.folder) {
        // The root is level 0. Folders are walked one after another, which keeps the count exact.
        if (level < depth) await walk(path ? `${path}/${entry.name}` : entry.name, level + 1)
      } else if (matches(entry.name, extensions)) found.push(entry)
    }
  }
  await walk('', 0)
  return found
}

/**
 * 42 characters and three dots make 45, the longest label that is left whole.
 */
const shortened = (label: string) => (label.length > 45 ? `${cutText(label, 42)}...` : label)
