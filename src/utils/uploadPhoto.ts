import { uploadToFileService } from '@/api/upload'
import { withOverlay } from '@/platform/messages'
import { shrinkPicture } from '@/platform/shrinkPicture'
import { pickImages } from './pickImages'

/**
 * The address of a newly picked photo, sent as a phone shows it: the camera's file takes minutes in a crowded hall,
 * and again for everybody who looks at it. Nothing when none was picked; rejects when it didn't arrive.
 */
export async function uploadPhoto(): Promise<string | undefined> {
  const [file] = (await pickImages({ count: 1 })) ?? []
  if (!file) return undefined
  const { data: address } = await withOverlay('上传中...', async () => {
    const { path: filePath } = await shrinkPicture(file)
    return uploadToFileService({ filePath })
  })
  return address
}
