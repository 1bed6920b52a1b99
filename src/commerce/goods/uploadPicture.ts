import { uploadToFileService } from '@/api/upload'
import { withOverlay } from '@/platform/messages'
import { pickImages } from '@/utils/pickImages'

/** The address of a newly picked picture; nothing when none was picked, or when it didn't arrive: that has been said. */
export async function uploadPicture() {
  const [file] = (await pickImages({ count: 1 })) ?? []
  if (!file) return undefined
  try {
    const { data: address } = await withOverlay('上传中...', () => uploadToFileService({ filePath: file.path }))
    return address
  } catch (error) {
    console.warn('上传失败：', error)
    return undefined
  }
}
