import { uploadToFileService } from '@/api/upload'
import { withOverlay } from '@/platform/messages'
import { followTopPage } from '@/platform/page'
import { shrinkPicture } from '@/platform/shrinkPicture'
import { pickImages } from './pickImages'

/**
 * The address of a newly picked photo, sent as a phone shows it: the camera's file takes minutes in a crowded hall,
 * and again for everybody who looks at it. Nothing when none was picked; rejects when it didn't arrive, for who is
 * still on the page.
 */
export async function uploadPhoto(): Promise<string | undefined> {
  const isOpen = followTopPage()
  const [file] = (await pickImages({ count: 1 })) ?? []
  if (!file) return undefined
  try {
    return await withOverlay('上传中...', async () => {
      const { path: filePath } = await shrinkPicture(file)
      // An upload that begins later would speak to whoever is on the next page.
      return isOpen() ? (await uploadToFileService({ filePath })).data : undefined
    })
  } catch (reason) {
    if (isOpen()) throw reason
    return undefined
  }
}
