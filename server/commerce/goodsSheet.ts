import { ok, refuse, Refusal, route, signedIn } from '../core'
import { readWorkbook, sendWorkbook } from '../core/workbook'
import { categoriesOf, goodsOf, lastPlace, noRight, type Catalogue } from './catalogue'
import { mostGrams, mostPieces, mostYuan, newGoods } from './goodsRules'

export const goodsColumns = ['商品名称', '价格', '库存', '重量(g)', '起购数量', '限购数量']

/** The spreadsheet to fill in for `importData` of the same family. */
export const templateRoute = (family: `${string}GoodsMaster`) =>
  route(
    `${family}/downloadTemplate`,
    signedIn,
    ({ request }) => sendWorkbook(request, '商品模板', [goodsColumns, ['星空徽章', 18, 100, 20, 1, 5]]),
    { method: 'GET' },
  )

const mostRows = 1000

/** Least, most, and decimals, of the columns after the name. The first two must be filled. */
const numberRules = [
  [0, mostYuan, 2],
  [0, mostPieces, 0],
  [0, mostGrams, 1],
  [1, 9999, 0],
  [1, 9999, 0],
] as const

/** A line of the sheet as a row keeps it: amounts in whole fen, weights in tenths. */
function readGoods(cells: string[], line: number, longestName: number) {
  const [name = '', ...values] = cells
  const wrong = (column: string) => new Refusal(`第${line}行的“${column}”填写有误`)
  if (!name || name.length > longestName) throw wrong(goodsColumns[0]!)
  const [price, residue, weight, initialQuantity, limitQuantity] = numberRules.map(([least, most, decimals], index) => {
    const value = values[index] ?? ''
    if (!value && index > 1) return undefined
    const number = Number(value)
    const units = Math.round(number * 10 ** decimals)
    // Spreadsheets keep 0.1 + 0.2 as 0.30000000000000004.
    if (!value || !(number >= least && number <= most) || Math.abs(units / 10 ** decimals - number) > 1e-9) {
      throw wrong(goodsColumns[index + 1]!)
    }
    return units
  })
  return { name, price, residue: residue!, weight, initialQuantity, limitQuantity }
}

/** All rows become goods or none does, so that a corrected file can be sent again. */
export const importRoute = (family: `${string}GoodsMaster`, catalogue: Catalogue) =>
  route(`${family}/importData/:id`, signedIn, async ({ user, params, body, db }) => {
    if (!catalogue.manages(db, params.id, user)) return refuse(noRight)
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
    const goods = lines.flatMap((cells, index) =>
      cells.some(Boolean) ? [readGoods(cells, index + 2, catalogue.longestName)] : [],
    )
    if (!goods.length) return refuse('表格里没有商品')
    if (goods.length > mostRows) return refuse(`一次最多导入${mostRows}个商品`)

    const shopId = Number(params.id)
    const categoryId = categoriesOf(db, catalogue, shopId).find(({ isDefault }) => isDefault)!.id
    const place = lastPlace(goodsOf(db, catalogue, shopId))
    for (const [index, one] of goods.entries()) {
      db(catalogue.goods).add({ ...newGoods([], { shopId, categoryId }), ...one, place: place + index })
    }
    return ok(null, `已导入${goods.length}个商品`)
  })
