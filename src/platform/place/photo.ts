import { asText, findAll, readBytesAt, type Finds, type Patch } from './bytes'
import { placesOfFilm } from './film'

const pictureStart = '\xff\xd8\xff'
const filmName = 'ftyp'

/** A photo may hold further ones behind it, and the film of the moment when it was taken. */
const search = (bytes: Uint8Array) =>
  [...allOf(pictureStart, bytes), ...allOf(filmName, bytes)].sort((one, other) => one.index - other.index)

/** By its first byte: one by one, megabytes take twice as long. */
function* allOf(name: string, bytes: Uint8Array) {
  const [first, ...others] = Array.from(name, (letter) => letter.charCodeAt(0))
  for (let index = bytes.indexOf(first!); index >= 0; index = bytes.indexOf(first!, index + 1))
    if (others.every((byte, place) => bytes[index + 1 + place] === byte)) yield { index, 0: name }
}

/** What is written into a JPEG beside the picture: all but how it is turned goes. Undefined for any other file. */
export async function notesOfPhoto(file: Blob): Promise<Patch[] | undefined> {
  const [first, second] = await readBytesAt(file, 0, 2)
  if (first !== 0xff || second !== 0xd8) return undefined
  const patches: Patch[] = []
  let done = 0
  for await (const { start, text } of findAll(file, search)) {
    if (start < done) continue
    // The size of its first box stands before the name.
    const finds = text === filmName ? await placesOfFilm(file, start - 4) : await notesOfPicture(file, start)
    patches.push(...finds.patches)
    done = finds.end
  }
  return patches
}

/** Most pictures begin within so many bytes; a map of depths among the notes takes more. */
const usualHead = 1 << 18

async function notesOfPicture(file: Blob, start: number): Promise<Finds> {
  for (let size = usualHead; ; size *= 8) {
    const head = await readBytesAt(file, start, size)
    const finds = notesInHead(head, start)
    if (finds) return finds
    if (head.length < size) return { patches: [], end: start }
  }
}

const isNote = (marker: number) => marker === 0xe1 || marker === 0xed
/** The picture itself, or its end. */
const endsHead = (marker: number) => marker === 0xda || marker === 0xd9
/** No marker, or one with nothing behind it. Like whatever draws the picture, we pass over stray bytes. */
const isBare = (marker: number) => marker < 0xc0 || (marker >= 0xd0 && marker <= 0xd8) || marker === 0xff

/** Of the picture at `start`, by its first bytes; undefined when there are more notes than these. */
function notesInHead(head: Uint8Array<ArrayBuffer>, start: number): Finds | undefined {
  const patches: Patch[] = []
  for (let place = 2; place + 4 <= head.length;) {
    const marker = head[place] === 0xff ? head[place + 1]! : 0
    if (endsHead(marker)) return { patches, end: start + place }
    if (isBare(marker)) {
      place++
      continue
    }
    const end = place + 2 + head[place + 2]! * 256 + head[place + 3]!
    if (isNote(marker)) patches.push({ start: start + place + 4, bytes: turnAlone(head.slice(place + 4, end)) })
    place = end
  }
  return undefined
}

const exifHead = 6
const turnTag = 0x0112

/** A note as long as before, with nothing left in it but how the picture is turned. */
function turnAlone(note: Uint8Array<ArrayBuffer>) {
  const rest = new Uint8Array(note.length)
  const entry = turnIn(note)
  if (!entry) return rest
  // The name, and which way its numbers are read: the entry's own, too.
  rest.set(note.subarray(0, exifHead + 4))
  const list = new DataView(rest.buffer, exifHead)
  const isLittle = readsBackwards(list)
  list.setUint32(4, 8, isLittle)
  list.setUint16(8, 1, isLittle)
  rest.set(entry, exifHead + 10)
  return rest
}

const readsBackwards = (notes: DataView) => notes.getUint8(0) === 0x49

/** The entry for it, as the camera wrote it. */
function turnIn(note: Uint8Array<ArrayBuffer>) {
  if (asText(note.subarray(0, 4)) !== 'Exif' || note.length < exifHead + 10) return undefined
  const notes = new DataView(note.buffer, exifHead)
  const isLittle = readsBackwards(notes)
  const list = notes.getUint32(4, isLittle)
  if (list < 8 || list + 2 > notes.byteLength) return undefined
  const count = notes.getUint16(list, isLittle)
  for (let entry = list + 2; entry < list + 2 + count * 12 && entry + 12 <= notes.byteLength; entry += 12) {
    if (notes.getUint16(entry, isLittle) === turnTag) return note.subarray(exifHead + entry, exifHead + entry + 12)
  }
  return undefined
}
