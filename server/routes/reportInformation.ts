import type { Report } from '../../src/api/reportInformation'
import { ok, refuse, route, signedIn, table, text, whole, type Id } from '../core'

export const reports = table<Report & { id: number; userId: Id }>('reports')

route('reportInformation/insert', signedIn, ({ user, body, db }) => {
  const pictures = pictureList(body.fileUrl)
  if (!pictures || pictures.length > 6) return refuse('最多上传6张图片')
  db(reports).add({
    userId: user.id,
    reportType: whole(body.reportType, { name: '举报类型' }),
    reportId: text(body.reportId, { name: '举报对象' }),
    reportReason: text(body.reportReason, { name: '举报原因' }),
    reportContent: text(body.reportContent, { name: '详情描述', most: 1000 }),
    fileUrl: JSON.stringify(pictures),
  })
  return ok(null, '提交成功')
})

function pictureList(value: unknown): unknown[] | undefined {
  if (!value) return []
  try {
    const list: unknown = JSON.parse(String(value))
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}
