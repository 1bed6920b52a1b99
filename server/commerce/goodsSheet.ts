import { ok, refuse, Refusal, route, signedIn } from '../core'
import { readWorkbook, sendWorkbook } from '../core/workbook'
import { categoriesOf, checkManager, goodsOf, lastPlace, type Catalogue } from './catalogue'
import { mostGrams, newGoods } from './goodsRules'

type Figure = 'price' | 'residue' | 'weight' | 'initialQuantity' | 'limitQuantity'

interface Column {
  title: string
  field: Figure
  least: number
  most: number
  decimals: number
  mayBeEmpty?: boolean
  sample: number
}

const nameTitle = '商品名称'

/** The columns after the name. Amounts are kept in whole fen, weights in tenths. */
const columnsOf = ({ leastStock, mostYuan, mostPieces, isWeighed }: Catalogue): Column[] => [
  { title: '价格', field: 'price', least: 0, most: mostYuan, decimals: 2, sample: 18 },
  { title: '库存', field: 'residue', least: leastStock, most: mostPieces, decimals: 0, sample: 100 },
  ...(isWeighed
    ? [
        {
          title: '重量(g)',
          field: 'weight' as const,
          least: 0,
          most: mostGrams,
          decimals: 1,
          mayBeEmpty: true,
          sample: 20,
        },
      ]
    : []),
  { title: '起购数量', field: 'initialQuantity', least: 1, most: mostPieces, decimals: 0, mayBeEmpty: true, sample: 1 },
  { title: '限购数量', field: 'limitQuantity', least: 1, most: mostPieces, decimals: 0, mayBeEmpty: true, sample: 5 },
]

export const goodsColumns = (catalogue: Catalogue) => [nameTitle, ...columnsOf(catalogue).map(({ title }) => title)]

/** The spreadsheet to fill in for `importData` of the same family. */
const templateRoute = (family: `${string}GoodsMaster`, catalogue: Catalogue) =>
  route(
    `${family}/downloadTemplate`,
    signedIn,
    ({ request }) => {
      const sample = ['星空徽章', ...columnsOf(catalogue).map((column) => column.sample)]
      return sendWorkbook(request, '商品模板', [goodsColumns(catalogue), sample])
    },
    { method: 'GET' },
  )

const mostRows = 1000

function readCell(value: string, { least, most, decimals, mayBeEmpty }: Column) {
  if (!value && mayBeEmpty) return undefined
  const number = Number(value)
  const units = Math.round(number * 10 ** decimals)
  // Spreadsheets keep 0.1 + 0.2 as 0.30000000000000004.
  const isExact = Math.abs(units / 10 ** decimals - number) <= 1e-9
  return value && number >= least && number <= most && isExact ? units : NaN
}

function readGoods(catalogue: Catalogue, [name = '', ...cells]: string[], line: number) {
  const wrong = (column: string) => new Refusal(`第${line}行的“${column}”填写有误`)
  if (!name || name.length > catalogue.longestName) throw wrong(nameTitle)
  const figures: Partial<Record<Figure, number>> = {}
  for (const [index, column] of columnsOf(catalogue).entries()) {
    const units = readCell(cells[index] ?? '', column)
    if (Number.isNaN(units)) throw wrong(column.title)
    figures[column.field] = units
  }
  const { initialQuantity, limitQuantity = 0 } = figures
  // A start counts only up to a limit: alone it would do nothing.
  if (initialQuantity && initialQuantity > limitQuantity) throw wrong('限购数量')
  return { name, ...figures }
}

/** All rows become goods or none does, so that a corrected file can be sent again. */
const importRoute = (family: `${string}GoodsMaster`, catalogue: Catalogue) =>
  route(`${family}/importData/:id`, signedIn, async (call) => {
    const { params, body, db } = call
    checkManager(call, catalogue, params.id)
    if (!(body.file instanceof File)) return refuse('请选择要上传的文件')

    const bytes = new Uint8Array(await body.file.arrayBuffer())
    let rows: string[][]
    try {
      rows = await readWorkbook(bytes, call.user)
    } catch {
      return refuse('表格无法读取，请使用模板填写并保存为 .xlsx')
    }
    const [titles = [], ...lines] = rows
    if (goodsColumns(catalogue).some((title, column) => titles[column] !== title)) return refuse('表格的列与模板不一致')
    const goods = lines.flatMap((cells, index) => (cells.some(Boolean) ? [readGoods(catalogue, cells, index + 2)] : []))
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

export function sheetRoutes(family: `${string}GoodsMaster`, catalogue: Catalogue) {
  templateRoute(family, catalogue)
  importRoute(family, catalogue)
}
