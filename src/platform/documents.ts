import { platformName } from './device'
import { askDevicePanel } from './devicePanel'
import { chooseFiles, fileOf, type LocalFile } from './files'
import { nativePlugin } from './nativePlugin'
import { offerFile } from './saveMedia'

interface DocumentsPlugin {
  /** Opens a file in an app that the user has for it, or in the system's viewer. */
  open(options: { path: string }): Promise<void>
}

const native = /* @__PURE__ */ nativePlugin<DocumentsPlugin>('PelluDocuments')

/** `type` is the file's extension without its dot. A browser opens what it can show; the rest is downloaded already. */
export async function openDocument(path: string, type: string): Promise<void> {
  if (__PHONE__) return native.call('open', { path })
  if (/^(pdf|txt|png|jpe?g|webp)$/.test(type)) window.open(path, '_blank')
}

/** Whether the app may write into the folders that the user shares with other apps. New systems no longer ask. */
export async function allowDocumentFolder(): Promise<boolean> {
  if (platformName() !== 'android') return true
  if (__PHONE__) {
    const { Filesystem } = await import('@capacitor/filesystem')
    return (await Filesystem.requestPermissions()).publicStorage === 'granted'
  }
  return askDevicePanel({
    service: '存储权限',
    outcomes: [
      { label: '允许', value: true },
      { label: '拒绝', value: false },
    ],
  })
}

/** What the app saved in this run: a browser's stand-in for the folders of an iPhone. */
const savedHere: FolderEntry[] = []

/** Leaves a downloaded file where the user finds it. */
export async function keepDocument({ path, name, size }: LocalFile): Promise<void> {
  const file = fileOf(path)
  if (__PHONE__ || !file) return
  offerFile(file)
  savedHere.push({ name, path, size, modified: Date.now(), folder: false })
}

/** The system's own chooser. Undefined when the user leaves it. */
export const chooseDocument = async (accept: readonly string[]): Promise<LocalFile | undefined> =>
  (await chooseFiles({ accept }))?.[0]

export interface PickedDocument {
  errCode?: number | string
  errMsg?: string
  filePath?: string
  localURL?: string
  fileName?: string
  size?: number | string
}

/**
 * The document pickers of an iPhone, the best first. One that is missing rejects and says so. On a phone the system's
 * own chooser answers for the first.
 */
export const iosDocumentPickers = ['PLDocumentPicker', 'pelluDocumentPicker'].map(
  (name) =>
    (extensions: string[]): Promise<PickedDocument> =>
      __PHONE__ ? pickFromSystem(extensions) : pickInPanel(name, extensions),
)

async function pickFromSystem(extensions: string[]): Promise<PickedDocument> {
  const file = await chooseDocument(extensions)
  return file ? { filePath: file.path, fileName: file.name, size: file.size } : { errMsg: '已取消选择文件' }
}

async function pickInPanel(name: string, extensions: string[]): Promise<PickedDocument> {
  const pick = await askDevicePanel<() => Promise<PickedDocument>>({
    service: name,
    outcomes: [
      { label: '没有插件', error: new Error(`${name} not installed`) },
      { label: '取消', value: async () => ({ errCode: -2, errMsg: '已取消选择文件' }) },
      { label: '选择文件', value: () => pickFromSystem(extensions) },
    ],
  })
  return pick()
}

export interface FolderEntry {
  name: string
  path: string
  size: number
  /** Milliseconds. */
  modified: number
  folder: boolean
}

export type DocumentRoot = 'downloads' | 'documents' | 'private'

/** What lies in one of the folders that an iPhone lets the app read; `path` is empty for the folder itself. */
export async function listFolder(root: DocumentRoot, path: string): Promise<FolderEntry[]> {
  if (!__PHONE__) return root === 'downloads' && !path ? savedHere : []
  const { listNativeFolder } = await import('./nativeFiles')
  return listNativeFolder(root, path)
}
