import { readSheet } from 'read-excel-file/node'
import writeExcelFile from 'write-excel-file/node'
import { attachment, sendBytes } from './bytes'

type Cell = string | number

/** A spreadsheet of one sheet. */
export const workbook = async (sheet: string, rows: Cell[][]) =>
  new Uint8Array(await writeExcelFile(rows, { sheet }).toBuffer())

/** Answers a download of a spreadsheet. */
export const sendWorkbook = async (request: Request, name: string, rows: Cell[][]) =>
  sendBytes(request, await workbook(name, rows), 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', {
    'Content-Disposition': attachment(`${name}.xlsx`),
  })

/** The cells of a spreadsheet's first sheet as texts, row by row. Fails when the bytes are no spreadsheet. */
export async function readWorkbook(bytes: Uint8Array): Promise<string[][]> {
  const rows = await readSheet(Buffer.from(bytes))
  return rows.map((row) => row.map((cell) => String(cell ?? '')))
}
