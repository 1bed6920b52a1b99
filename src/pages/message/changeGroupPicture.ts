import { updateInfoChatGroup } from '@/api/chatGroup'
import { toast } from '@/platform/messages'
import { sendPhotos } from '@/utils/sendPhotos'

const isAccepted = (name: string) => /\.(png|jpg)$/i.test(name.split('?')[0]!)

/** Lets the owner choose a group's new picture; the answer is its address, or nothing when it stays as it is. */
export const changeGroupPicture = (groupId: string) =>
  sendPhotos(
    { count: 1, extensions: ['.png', '.jpg'], busyText: '上传中', leftText: '头像未修改' },
    async ([photo], upload) => {
      // Made smaller by now: an iPhone's photo is a ".jpeg" before, and a ".jpg" afterwards.
      if (!isAccepted(photo!.name || photo!.path)) return void toast('仅支持上传 png、jpg 格式图片')
      return (await upload(photo!)) || void toast('头像上传失败')
    },
    async (groupAvatarUrl) => {
      await updateInfoChatGroup({ id: groupId, groupId, groupAvatarUrl })
      toast('修改成功')
      return groupAvatarUrl
    },
  )
