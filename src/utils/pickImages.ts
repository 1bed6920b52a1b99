import type { LocalFile } from '@/platform/files'
import { toast } from '@/platform/messages'
import { chooseImages, type PictureChoice } from '@/platform/pictures'
import { exitIosFullscreen } from './iosMediaPicker'

const accepted = ['jpg', 'jpeg', 'png', 'webp', 'bmp', 'svg', 'ico', 'heic', 'heif', 'avif']

/** An extension counts in lower or in upper case, not in a mixture. */
const isPicture = ({ path }: LocalFile) => {
  const extension = path.slice(path.lastIndexOf('.') + 1)
  return accepted.some((known) => extension === known || extension === known.toUpperCase())
}

/** Undefined when nothing is chosen, and when something else than pictures is: the user has been told then. */
export async function pickImages(choice: PictureChoice = {}): Promise<LocalFile[] | undefined> {
  await exitIosFullscreen()
  const files = await chooseImages({ extensions: ['.png', '.jpg', '.jpeg'], ...choice })
  if (!files || files.every(isPicture)) return files
  toast('请上传png或jpg,jpeg格式的图片')
  return undefined
}
