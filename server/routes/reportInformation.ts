import type { Report } from '../../src/api/reportInformation'
import { attachedPictures, ok, route, signedIn, table, text, whole, type Id } from '../core'

const reports = table<Omit<Report, 'fileUrl'> & { id: number; userId: Id; pictures: string[] }>('reports')

route('reportInformation/insert', signedIn, ({ user, body, db }) => {
  db(reports).add({
    userId: user.id,
    reportType: whole(body.reportType, { name: '举报类型', most: 8 }),
    reportId: text(body.reportId, { name: '举报对象' }),
    reportReason: whole(body.reportReason, { name: '举报原因', most: 7 }),
    reportContent: text(body.reportContent, { name: '详情描述', most: 1000 }),
    pictures: attachedPictures(body.fileUrl),
  })
  return ok(null, '提交成功')
})
