import { goodsColumns, templateRoute } from '../commerce/goodsSheet'
import { ok, refuse, Refusal, route, sameId, signedIn } from '../core'
import { readWorkbook, sendWorkbook } from '../core/workbook'
import { groupBuys } from '../groupBuy/groupBuys'
import { groupGoods } from '../groupBuy/groupGoods'

templateRoute('grouponGoodsMaster')

const mostRows = 1000

/** Most, and decimals, of the columns after the name. The first two must be filled. */
const numberRules: [most: number, decimals: number][] = [
  [99999.99, 2],
  [99999, 0],
  [999.9, 1],
  [9999, 0],
  [9999, 0],
]

function readGoods(cells: string[], row: number) {
  const [name = '', ...values] = cells
  const wrong = (column: string) => new Refusal(`第${row}行的“${column}”填写有误`)
  if (!name || name.length > 25) throw wrong(goodsColumns[0]!)
  const [price, residue, weight, initialQuantity, limitQuantity] = numberRules.map(([most, decimals], index) => {
    const value = values[index] ?? ''
    if (!value && index > 1) return undefined
    const number = Number(value)
    // Spreadsheets keep 0.1 + 0.2 as 0.30000000000000004.
    const rounded = Number(number.toFixed(decimals))
    const least = index > 2 ? 1 : 0
    if (!value || !(number >= least && number <= most) || Math.abs(rounded - number) > 1e-9) {
      throw wrong(goodsColumns[index + 1]!)
    }
    return rounded
  })
  return { name, price: price!, residue: residue!, total: residue!, weight, initialQuantity, limitQuantity }
}

/** All rows become goods or none does, so that a corrected file can be sent again. */
route('grouponGoodsMaster/importData/:id', signedIn, async ({ user, params, body, db }) => {
  const groupBuy = db(groupBuys).find(params.id)
  if (!groupBuy) return refuse('拼团不存在')
  if (!sameId(groupBuy.ownerId, user.id)) return refuse('只有团长可以导入商品')
  if (!(body.file instanceof File)) return refuse('请选择要上传的文件')

  const bytes = new Uint8Array(await body.file.arrayBuffer())
  let rows: string[][]
  try {
    rows = await readWorkbook(bytes)
  } catch {
    return refuse('表格无法读取，请使用模板填写并保存为 .xlsx')
  }
  const [titles = [], ...lines] = rows
  if (goodsColumns.some((title, column) => titles[column] !== title)) return refuse('表格的列与模板不一致')
  const goods = lines.flatMap((cells, index) => (cells.some(Boolean) ? [readGoods(cells, index + 2)] : []))
  if (!goods.length) return refuse('表格里没有商品')
  if (goods.length > mostRows) return refuse(`一次最多导入${mostRows}个商品`)
  for (const one of goods) db(groupGoods).add({ ...one, grouponId: groupBuy.id, status: 2 })
  return ok(null, `已导入${goods.length}个商品`)
})

route('grouponGoodsMaster/export/:id', signedIn, ({ request }) =>
  sendWorkbook(request, '订单数据', [['订单号', '买家', '商品', '规格', '数量', '金额']]),
)
