import type { Report } from '../../src/api/reportInformation'
import { fileStatement, type StatementRow } from '../account/statements'
import { attachedPictures, ok, route, signedIn, table, text, whole } from '../core'

const reports = table<Omit<Report, 'fileUrl'> & StatementRow>('reports')

route('reportInformation/insert', signedIn, (call) => {
  const { body } = call
  fileStatement(call, reports, {
    reportType: whole(body.reportType, { name: '举报类型', most: 8 }),
    reportId: text(body.reportId, { name: '举报对象' }),
    reportReason: whole(body.reportReason, { name: '举报原因', most: 7 }),
    reportContent: text(body.reportContent, { name: '详情描述', most: 1000 }),
    pictures: attachedPictures(body.fileUrl),
  })
  return ok(null, '提交成功')
})
