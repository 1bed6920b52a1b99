/*
 * Takes feedback from a signed-in user and hands it to fileStatement with a table of its own.
 * Type, text and pictures are read while the row is put together, before fileStatement runs.
 */
import type { Feedback } from '../../src/api/feedbackInformation'
import { fileStatement, type StatementRow } from '../account/statements'
import { attachedPictures, ok, route, signedIn, table, text, whole } from '../core'

export const feedback = table<Omit<Feedback, 'fileUrl'> & StatementRow>('feedback')

route('feedbackInformation/insert', signedIn, (call) => {
  const { body } = call
  fileStatement(call, feedback, {
    type: whole(body.type, { name: '问题类型', most: 3 }),
    content: text(body.content, { name: '反馈内容', most: 1000 }),
    pictures: attachedPictures(body.fileUrl),
  })
  return ok(null, '提交成功')
})
