import { updateInfoChatGroup } from '@/api/chatGroup'
import { uploadToFileService } from '@/api/upload'
import { toast, withOverlay } from '@/platform/messages'
import { followTopPage } from '@/platform/page'
import { shrinkPicture } from '@/platform/shrinkPicture'
import { pickImages } from '@/utils/pickImages'

const isAccepted = (name: string) => /\.(png|jpg)$/i.test(name.split('?')[0]!)

/** Lets the owner choose a group's new picture; the answer is its address, or nothing when it stays as it is. */
export async function changeGroupPicture(groupId: string) {
  const isOpen = followTopPage()
  const [file] = (await pickImages({ count: 1, extensions: ['.png', '.jpg'] })) ?? []
  if (!file) return
  return withOverlay('上传中', async () => {
    // Made smaller first: an iPhone's photo is a ".jpeg" before, and a ".jpg" afterwards.
    const { name, path: filePath } = await shrinkPicture(file)
    if (!isAccepted(name || filePath)) return toast('仅支持上传 png、jpg 格式图片')
    // An upload that begins later would speak to whoever is on the next page.
    const address = isOpen() && (await uploadToFileService({ filePath })).data
    // Back takes a wrong choice back.
    if (!isOpen()) return toast('头像未修改')
    if (!address) return toast('头像上传失败')
    await updateInfoChatGroup({ id: groupId, groupId, groupAvatarUrl: address })
    toast('修改成功')
    return address
  })
}
