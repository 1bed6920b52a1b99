import { doubleTap } from './doubleTap'

/**
 * Files that the user picked or the app made, each under a path of its own.
 * A path can be shown as a picture's or a video's address, and it ends in the file's real name,
 * because the rules on extensions read it there.
 */
export interface LocalFile {
  path: string
  size: number
  name: string
}

const files = new Map<string, File>()

export function registerFile(content: Blob, name = (content as File).name): LocalFile {
  const path = `${URL.createObjectURL(content)}#${encodeURIComponent(name)}`
  files.set(path, content instanceof File && content.name === name ? content : new File([content], name, content))
  return { path, size: content.size, name }
}

/** The file behind a path; undefined for a path that this run of the app didn't hand out. */
export const fileOf = (path: string) => files.get(path)

export async function readBytes(path: string): Promise<Uint8Array<ArrayBuffer>> {
  const file = files.get(path)
  if (file) return new Uint8Array(await file.arrayBuffer())
  if (__PHONE__) return (await import('./nativeFiles')).readNativeBytes(path)
  throw new Error('文件不存在')
}

export const readText = async (path: string) => new TextDecoder().decode(await readBytes(path))

export async function removeFile(path: string): Promise<void> {
  if (files.delete(path)) URL.revokeObjectURL(path.replace(/#.*/, ''))
  else if (__PHONE__) await (await import('./nativeFiles')).removeNativeFile(path)
}

interface FileChoice {
  /** What the chooser offers: MIME types or extensions with their dot. */
  accept?: readonly string[]
  multiple?: boolean
  /** Opens the camera instead of the files. */
  camera?: boolean
}

let openSince = -Infinity
/** The chooser takes a moment to cover the app: a tap may be the second half of the one that asked for it. */
const hasJustOpened = () => performance.now() - openSince < doubleTap

/** The system's own chooser, in a browser as in the phone's web view. Undefined when the user leaves it. */
export async function chooseFiles({ accept = [], multiple, camera }: FileChoice): Promise<LocalFile[] | undefined> {
  if (hasJustOpened()) return undefined
  openSince = performance.now()
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept.join(',')
  input.multiple = Boolean(multiple)
  if (camera) input.capture = 'environment'
  input.hidden = true
  document.body.append(input)

  return new Promise((resolve) => {
    const settle = () => {
      window.removeEventListener('pointerdown', touched, true)
      input.remove()
      openSince = -Infinity
      resolve(input.files?.length ? Array.from(input.files, (file) => registerFile(file)) : undefined)
    }
    // Older web views don't tell of a cancelled choice: the next touch of the app does.
    const touched = () => void (hasJustOpened() || settle())
    input.addEventListener('change', settle)
    input.addEventListener('cancel', settle)
    window.addEventListener('pointerdown', touched, true)
    input.click()
  })
}
