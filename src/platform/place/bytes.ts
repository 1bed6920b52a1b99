/** Takes the place of as many bytes: nothing in the file shifts, and what points into it stays true. */
export interface Patch {
  start: number
  bytes: Uint8Array<ArrayBuffer>
}

/** What was found in a part of a file, and where that part ends. */
export interface Finds {
  patches: Patch[]
  end: number
}

export const readBytesAt = async (file: Blob, start: number, length: number) =>
  new Uint8Array(await file.slice(start, start + length).arrayBuffer())

const letters = new TextDecoder('latin1')
/** One letter for each byte. */
export const asText = (bytes: BufferSource) => letters.decode(bytes)

const pieceSize = 1 << 22
/** More than anything that is looked for. */
const longestMatch = 256

/** A match of a pattern is one, and so is what else knows its text. */
interface Match {
  index: number
  0: string
}

/** All that `search` finds between two places of a file, which is read piece by piece. */
export async function* findAll(
  file: Blob,
  search: (bytes: Uint8Array<ArrayBuffer>) => Iterable<Match>,
  start = 0,
  end = file.size,
) {
  while (start < end) {
    const bytes = await readBytesAt(file, start, Math.min(pieceSize, end - start))
    const isLast = start + pieceSize >= end
    // What begins later may be cut off here, and stands whole in the next piece.
    const edge = isLast ? bytes.length : pieceSize - longestMatch
    let next = edge
    for (const { index, 0: text } of search(bytes)) {
      if (index >= edge) break
      yield { start: start + index, text }
      next = Math.max(edge, index + text.length)
    }
    start += next
  }
}
