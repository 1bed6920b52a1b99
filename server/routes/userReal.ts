import { beginCheck, endFaceCheck } from '../account/realNames'
import { attachedPictures, ok, refuse, route, signedIn } from '../core'

route('userReal/initFaceVerify', signedIn, (call) => ok<string>(beginCheck(call).certifyId))

route('userReal/specialVerify', signedIn, (call) => {
  const photos = attachedPictures(call.body.certifyPic, { name: '证件照片' })
  if (photos.length !== 2) return refuse('请上传证件正面和反面照片')
  beginCheck(call, photos)
  return ok(null, '提交成功')
})

route('userReal/faceVerifyFail', signedIn, ({ user, body, db }) => {
  endFaceCheck(db, user, body.certifyId)
  return ok()
})
