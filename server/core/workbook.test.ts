import writeExcelFile from 'write-excel-file/node'
import { expect, test } from 'vitest'
import { readWorkbook } from './workbook'

test('a name that a spreadsheet took for a day reads as its seller sees it', async () => {
  const day = { value: new Date('2026-01-02T00:00:00Z'), type: Date, format: 'm"月"d"日"' }
  const sheet = await writeExcelFile([[day, '徽章', 18.5]]).toBuffer()
  expect(await readWorkbook(new Uint8Array(sheet), {})).toEqual([['1月2日', '徽章', '18.5']])
})
