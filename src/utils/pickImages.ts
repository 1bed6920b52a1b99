import type { LocalFile } from '@/platform/files'
import { toast, withOverlay } from '@/platform/messages'
import { chooseImages, type PictureChoice } from '@/platform/pictures'
import { publicPicture } from '@/platform/publicPicture'
import { exitIosFullscreen } from './iosMediaPicker'

const accepted = ['jpg', 'jpeg', 'png', 'webp', 'bmp', 'svg', 'ico', 'heic', 'heif', 'avif']

/** An extension counts in lower or in upper case, not in a mixture. */
const isPicture = ({ path }: LocalFile) => {
  const extension = path.slice(path.lastIndexOf('.') + 1)
  return accepted.some((known) => extension === known || extension === known.toUpperCase())
}

/**
 * Pictures to be uploaded. Undefined when nothing is chosen, and when one of them is no picture or can't be shown: the user
 * has been told then.
 */
export async function pickImages(choice: PictureChoice = {}): Promise<LocalFile[] | undefined> {
  await exitIosFullscreen()
  const files = await chooseImages({ extensions: ['.png', '.jpg', '.jpeg'], ...choice })
  if (!files) return undefined
  if (!files.every(isPicture)) return void toast('请上传png或jpg,jpeg格式的图片')
  // Nine photos take a second or two, and a tap meanwhile would open another chooser.
  return withOverlay('上传中...', () => publicPictures(files))
}

async function publicPictures(files: LocalFile[]) {
  const pictures: LocalFile[] = []
  // One after the other: a cheap phone has no room for several at once.
  for (const file of files) {
    const picture = await publicPicture(file)
    if (!picture) return undefined
    pictures.push(picture)
  }
  return pictures
}
