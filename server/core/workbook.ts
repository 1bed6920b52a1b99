import { once } from 'node:events'
import { createRequire } from 'node:module'
import { Worker } from 'node:worker_threads'
import writeExcelFile from 'write-excel-file/node'
import { createQueue } from '../../src/platform/createQueue'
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

const longestRead = 5000

/** As text: a worker runs no TypeScript. */
const reader = `
  const { parentPort, workerData } = require('node:worker_threads')
  const { readSheet } = require(workerData)
  // Spreadsheets take a name such as "1-2" for a day, and show it like this.
  const textOf = (cell) =>
    cell instanceof Date ? cell.getUTCMonth() + 1 + '月' + cell.getUTCDate() + '日' : String(cell ?? '')
  parentPort.on('message', async (bytes) => {
    const rows = await readSheet(Buffer.from(bytes))
    parentPort.postMessage(rows.map((row) => row.map(textOf)))
  })
  parentPort.postMessage('ready')`
const library = createRequire(import.meta.url).resolve('read-excel-file/node')

/** Thirty sheets of one sender at once would take thirty times the memory, and nobody else waits for a bad one. */
const queues = new WeakMap<object, ReturnType<typeof createQueue>>()

function queueOf(sender: object) {
  const queue = queues.get(sender) ?? createQueue()
  queues.set(sender, queue)
  return queue
}

/**
 * The cells of a spreadsheet's first sheet as texts, row by row. Fails when the bytes are no spreadsheet, and when it
 * takes too much: two cells in opposite corners are a small file, but a row for each line between them. One at a time for
 * each sender.
 */
export const readWorkbook = (bytes: Uint8Array, sender: object) => queueOf(sender)(() => readAlone(bytes))

async function readAlone(bytes: Uint8Array): Promise<string[][]> {
  const worker = new Worker(reader, {
    eval: true,
    workerData: library,
    resourceLimits: { maxOldGenerationSizeMb: 256 },
  })
  // It may run out of memory after nobody waits for it any more.
  worker.on('error', () => {})
  try {
    // On a busy machine it takes a while to come up: only the reading is timed.
    await once(worker, 'message')
    worker.postMessage(bytes)
    const [rows] = await once(worker, 'message', { signal: AbortSignal.timeout(longestRead) })
    return rows
  } finally {
    await worker.terminate()
  }
}
