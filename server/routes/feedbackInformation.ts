import type { Feedback } from '../../src/api/feedbackInformation'
import { attachedPictures, ok, route, signedIn, table, text, whole, type Id } from '../core'

const feedback = table<Omit<Feedback, 'fileUrl'> & { id: number; userId: Id; pictures: string[] }>('feedback')

route('feedbackInformation/insert', signedIn, ({ user, body, db }) => {
  db(feedback).add({
    userId: user.id,
    type: whole(body.type, { name: '问题类型', most: 3 }),
    content: text(body.content, { name: '反馈内容', most: 1000 }),
    pictures: attachedPictures(body.fileUrl),
  })
  return ok(null, '提交成功')
})
