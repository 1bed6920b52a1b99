import { asText, findAll, readBytesAt, type Finds, type Patch } from './bytes'

/**
 * Most phones write the place as a text like "+31.2304+121.4737/", each under a name of its own. Eight such letters in a row
 * are no accident among a film's tables.
 */
const written = /(?=[-+.\d]{8})[-+]\d+(?:\.\d+)?[-+]\d+(?:\.\d+)?(?:[-+]\d+(?:\.\d+)?)?/
/** Others keep it as numbers, in a box with this name: its size, the name, an empty version. */
const counted = /\0\0[^]{2}loci\0{4}/
const places = new RegExp(`${written.source}|${counted.source}`, 'g')
const search = (bytes: Uint8Array<ArrayBuffer>) => asText(bytes).matchAll(places)

/** The places named in a film that begins at `start`. Only what describes the film is read, not the film itself. */
export async function placesOfFilm(file: Blob, start = 0): Promise<Finds> {
  const patches: Patch[] = []
  for (;;) {
    const head = await readBytesAt(file, start, 16)
    const size = boxSize(head, file.size - start)
    if (!size) return { patches, end: start }
    if (asText(head.subarray(4, 8)) === 'moov') patches.push(...(await placesIn(file, start, start + size)))
    start += size
  }
}

/** Undefined where no whole box follows. */
function boxSize(head: Uint8Array<ArrayBuffer>, left: number) {
  if (head.length < 8) return undefined
  const view = new DataView(head.buffer)
  const short = view.getUint32(0)
  const size = short === 0 ? left : short === 1 && head.length === 16 ? Number(view.getBigUint64(8)) : short
  return size >= 8 && size <= left ? size : undefined
}

async function placesIn(file: Blob, start: number, end: number) {
  const patches: Patch[] = []
  let done = start
  for await (const found of findAll(file, search, start, end)) {
    // The name of a place may itself look like one.
    if (found.start < done) continue
    const patch = counted.test(found.text) ? await emptied(file, found.start, end) : zeroed(found)
    patches.push(patch)
    done = patch.start + patch.bytes.length
  }
  return patches
}

const zeroed = ({ start, text }: { start: number; text: string }): Patch => ({
  start,
  bytes: new TextEncoder().encode(text.replace(/\d/g, '0')),
})

/** A box without a name, and nowhere. Its head stays, and the language behind it. */
async function emptied(file: Blob, start: number, end: number): Promise<Patch> {
  const head = new DataView((await readBytesAt(file, start, 4)).buffer)
  const content = start + 14
  const length = Math.min(start + head.getUint32(0), end) - content
  return { start: content, bytes: new Uint8Array(Math.max(0, length)) }
}
