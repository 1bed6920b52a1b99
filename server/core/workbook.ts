import { attachment, sendBytes } from './bytes'
import { zip } from './zip'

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
