import { chooseFiles, fileOf, type LocalFile } from './files'
import { openLayer } from './layer'
import { chooseAction, toast, withOverlay } from './messages'
import { platformName } from './device'
import { withoutPlace } from './place'

export type PictureSource = 'album' | 'camera'

export interface PictureChoice {
  /** At most so many; 9 when nothing is said. */
  count?: number
  /** Both when nothing is said: the system or a question decides. */
  sources?: readonly PictureSource[]
  /** Extensions with their dot, to narrow what the chooser offers. */
  extensions?: readonly string[]
}

/** Undefined when the user chooses nothing. */
export async function chooseImages({ count = 9, sources, extensions = ['image/*'] }: PictureChoice = {}): Promise<
  LocalFile[] | undefined
> {
  const source = await chooseSource(sources, '拍照')
  if (!source) return undefined
  const camera = source === 'camera'
  // Android's web view opens its camera only for this kind.
  const accept = camera ? ['image/*'] : extensions
  const files = await chooseFiles({ accept, multiple: count > 1, camera })
  if (files && files.length > count) toast(`最多选择${count}张图片`)
  return files?.slice(0, count)
}

export interface ChosenVideo extends LocalFile {
  /** Seconds; 0 when the phone can't read the video. */
  duration: number
  width: number
  height: number
}

/** Undefined when the user chooses nothing. */
export async function chooseVideo({ sources }: Pick<PictureChoice, 'sources'> = {}): Promise<ChosenVideo | undefined> {
  const source = await chooseSource(sources, '拍摄')
  const [chosen] = (source && (await chooseFiles({ accept: ['video/*'], camera: source === 'camera' }))) || []
  if (!chosen) return undefined
  // A phone may take seconds to read it, and a post that is sent meanwhile would go without it.
  return withOverlay('上传中...', async () => {
    const file = await withoutPlace(chosen)
    return { ...file, ...(await videoDetails(file.path)) }
  })
}

/**
 * A browser's chooser offers the camera by itself, and so does iOS; Android's web view opens either the camera
 * or the files, so there we ask first.
 */
async function chooseSource(sources: readonly PictureSource[] = ['album', 'camera'], cameraLabel: string) {
  if (sources.length === 1) return sources[0]
  if (!__PHONE__ || platformName() !== 'android') return 'album'
  const chosen = await chooseAction({ items: [cameraLabel, '从相册选择'] })
  return ([undefined, 'camera', 'album'] as const)[(chosen ?? -1) + 1]
}

function videoDetails(path: string): Promise<Omit<ChosenVideo, keyof LocalFile>> {
  const video = document.createElement('video')
  return new Promise((resolve) => {
    const settle = () =>
      resolve({
        duration: Number.isFinite(video.duration) ? video.duration : 0,
        width: video.videoWidth,
        height: video.videoHeight,
      })
    video.onloadedmetadata = video.onerror = settle
    setTimeout(settle, 5000)
    video.preload = 'metadata'
    video.src = path
  })
}

/** A picture's natural size in px; rejects when it can't be loaded. */
export function imageSize(address: string): Promise<{ width: number; height: number }> {
  const image = new Image()
  return new Promise((resolve, reject) => {
    image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight })
    image.onerror = () => reject(new Error('图片加载失败'))
    image.src = address
  })
}

let isViewing = false

/**
 * Shows pictures on the whole screen, beginning with `current` (its address or its place); resolves when closed, which the
 * signal does, too.
 */
export async function previewImages(
  addresses: readonly string[],
  current: string | number = 0,
  signal?: AbortSignal,
): Promise<void> {
  if (!addresses.length || isViewing) return
  const start = typeof current === 'number' ? current : addresses.indexOf(current)
  isViewing = true
  try {
    const { default: PictureViewer } = await import('./viewer/PictureViewer.vue')
    await openLayer(PictureViewer, { addresses, start: Math.min(Math.max(start, 0), addresses.length - 1) }, signal)
  } finally {
    isViewing = false
  }
}

/** Lets the user cut a picture to a shape; the result is a ".jpg" file. Undefined when the user leaves it. */
export async function cropImage(
  path: string,
  ratio: { width: number; height: number },
): Promise<LocalFile | undefined> {
  const { default: PictureCropper } = await import('./cropper/PictureCropper.vue')
  return openLayer<LocalFile>(PictureCropper, { path, ratio: ratio.width / ratio.height })
}

/** Saves a picture or a video, from the net or of this phone, to the photo album. Rejects when it can't. */
export async function saveToAlbum(address: string): Promise<void> {
  const { saveMedia } = await import('./saveMedia')
  await saveMedia(fileOf(address) ?? address)
}

/** The same, telling the user how it went. */
export async function savePicture(address: string): Promise<void> {
  try {
    await saveToAlbum(address)
    toast('保存成功')
  } catch (error) {
    console.warn('Saving a picture failed', error)
    toast('保存失败')
  }
}
