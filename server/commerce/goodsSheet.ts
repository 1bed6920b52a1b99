import { route, signedIn } from '../core'
import { sendWorkbook } from '../core/workbook'

export const goodsColumns = ['商品名称', '价格', '库存', '重量(g)', '起购数量', '限购数量']

/** The spreadsheet to fill in for `importData` of the same family. */
export const templateRoute = (family: `${string}GoodsMaster`) =>
  route(
    `${family}/downloadTemplate`,
    signedIn,
    ({ request }) => sendWorkbook(request, '商品模板', [goodsColumns, ['星空徽章', 18, 100, 20, 1, 5]]),
    { method: 'GET' },
  )
