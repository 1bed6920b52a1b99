import { attachment, sendBytes } from './bytes'
import { unzip, zip } from './zip'

type Cell = string | number

const escape = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;')

/** Programs are content without the places; some libraries lose such cells. */
function cell(value: Cell, column: number, row: number) {
  const place = `r="${String.fromCharCode(65 + column)}${row + 1}"`
  return typeof value === 'number'
    ? `<c ${place}><v>${value}</v></c>`
    : `<c ${place} t="inlineStr"><is><t>${escape(value)}</t></is></c>`
}

const line = (cells: Cell[], row: number) =>
  `<row r="${row + 1}">${cells.map((value, column) => cell(value, column, row)).join('')}</row>`

const schema = 'http://schemas.openxmlformats.org'
const declaration = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const relation = (type: string, target: string) =>
  `${declaration}<Relationships xmlns="${schema}/package/2006/relationships"><Relationship Id="rId1" Type="${schema}/officeDocument/2006/relationships/${type}" Target="${target}"/></Relationships>`
const part = (name: string, type: string) =>
  `<Override PartName="/${name}" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.${type}+xml"/>`

/** A spreadsheet of one sheet and up to 26 columns, as every office program opens it. */
export function workbook(sheet: string, rows: Cell[][]) {
  const main = `xmlns="${schema}/spreadsheetml/2006/main"`
  return zip({
    '[Content_Types].xml': `${declaration}<Types xmlns="${schema}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>${part('xl/workbook.xml', 'sheet.main')}${part('xl/worksheets/sheet1.xml', 'worksheet')}</Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'worksheets/sheet1.xml'),
    'xl/workbook.xml': `${declaration}<workbook ${main} xmlns:r="${schema}/officeDocument/2006/relationships"><sheets><sheet name="${escape(sheet)}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/worksheets/sheet1.xml': `${declaration}<worksheet ${main}><sheetData>${rows.map(line).join('')}</sheetData></worksheet>`,
  })
}

/** Answers a download of a spreadsheet. */
export const sendWorkbook = (request: Request, name: string, rows: Cell[][]) =>
  sendBytes(request, workbook(name, rows), 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', {
    'Content-Disposition': attachment(`${name}.xlsx`),
  })

const entities: Record<string, string> = { lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' }
const unescape = (xml: string) =>
  xml.replace(/&(?:#(x?)([\da-f]+)|(\w+));/gi, (whole, hex: string, number: string, name: string) =>
    number ? String.fromCodePoint(Number.parseInt(number, hex ? 16 : 10)) : (entities[name] ?? whole),
  )

/** All text of an element: office programs cut a formatted text into several runs. */
const textIn = (xml: string) =>
  [...xml.matchAll(/<t(?: [^>]*)?>([^<]*)<\/t>/g)].map(([, text]) => unescape(text!)).join('')

const columnOf = (place: string) =>
  [...place.replace(/\d/g, '')].reduce((column, letter) => column * 26 + letter.charCodeAt(0) - 64, 0) - 1

/** The cells of a spreadsheet's first sheet as texts, row by row. Throws when the bytes are no spreadsheet. */
export function readWorkbook(bytes: Uint8Array): string[][] {
  const read = unzip(bytes)
  const sheet = read('xl/worksheets/sheet1.xml')
  if (!sheet) throw new Error('Not a spreadsheet')
  const shared = [...(read('xl/sharedStrings.xml') ?? '').matchAll(/<si>(.*?)<\/si>/gs)].map(([, xml]) => textIn(xml!))
  return [...sheet.matchAll(/<row[ >].*?<\/row>/gs)].map(([row]) => {
    const cells: string[] = []
    for (const [, attributes, content] of row.matchAll(/<c ([^>]*[^/>])>(.*?)<\/c>/gs)) {
      const place = /\br="([A-Z]+\d+)"/.exec(attributes!)?.[1]
      const value = unescape(/<v>([^<]*)<\/v>/.exec(content!)?.[1] ?? '')
      const text = /\bt="s"/.test(attributes!) ? (shared[Number(value)] ?? '') : value || textIn(content!)
      cells[place ? columnOf(place) : cells.length] = text.trim()
    }
    return Array.from(cells, (text) => text ?? '')
  })
}
