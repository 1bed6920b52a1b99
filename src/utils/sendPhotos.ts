import { watch } from 'vue'
import { uploadToFileService } from '@/api/upload'
import type { LocalFile } from '@/platform/files'
import { toast, withOverlay } from '@/platform/messages'
import { followTopPage } from '@/platform/page'
import type { PictureChoice } from '@/platform/pictures'
import { shrinkPicture } from '@/platform/shrinkPicture'
import type { Progress } from '@/platform/transfer'
import { pickImages } from './pickImages'

interface PhotoErrand extends PictureChoice {
  busyText?: string
  /** Said at once to who leaves before the photos have arrived. */
  leftText?: string
  /** As the camera wrote them. Else as a phone shows them: the camera's files take minutes in a crowded hall. */
  fullSize?: boolean
}

/** Answers where the photo is stored. */
export type Upload = (photo: Pick<LocalFile, 'path'>, onProgress?: (progress: Progress) => void) => Promise<string>

/**
 * Lets the user pick photos, and takes them where they belong beneath one overlay: `send` uploads them, `use` does the rest
 * with what it answers. Back takes a wrong choice back: for who leaves before `use`, nothing more is sent and no failure told.
 */
export async function sendPhotos<Sent, Result>(
  { busyText = '上传中...', leftText, fullSize, ...choice }: PhotoErrand,
  send: (photos: LocalFile[], upload: Upload) => Promise<Sent | undefined>,
  use: (sent: Sent) => Result | Promise<Result>,
): Promise<Result | undefined> {
  const isOpen = followTopPage()
  const photos = await pickImages(choice)
  if (!photos?.length) return undefined
  const tellLeft = () => void (leftText && toast(leftText))
  // An overlay would lie on the next page.
  if (!isOpen()) return tellLeft()

  const upload: Upload = async ({ path: filePath }, onProgress) => {
    if (!isOpen()) throw new Error('The page was left')
    return (await uploadToFileService({ filePath, onProgress, again: true })).data
  }

  const arrive = async () => {
    const stopWatching = watch(isOpen, (open) => open || tellLeft())
    try {
      // One after the other: a cheap phone has no room for several at once.
      for (const [index, photo] of photos.entries()) {
        if (!fullSize && isOpen()) photos[index] = await shrinkPicture(photo)
      }
      const sent = isOpen() ? await send(photos, upload) : undefined
      return isOpen() ? sent : undefined
    } catch (reason) {
      if (isOpen()) throw reason
      return undefined
    } finally {
      stopWatching()
    }
  }

  return withOverlay(busyText, async () => {
    const sent = await arrive()
    return sent === undefined ? undefined : use(sent)
  })
}
