import { uploadPhoto } from '@/utils/uploadPhoto'

/** The address of a newly picked picture; nothing when none was picked, or when it didn't arrive: that has been said. */
export const uploadPicture = () => uploadPhoto().catch((error) => void console.warn('上传失败：', error))
