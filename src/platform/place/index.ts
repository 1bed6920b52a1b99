import { fileOf, registerFile, removeFile, type LocalFile } from '../files'
import type { Patch } from './bytes'
import { placesOfFilm } from './film'
import { notesOfPhoto } from './photo'

/**
 * A picked photo or film without the place where it was taken, often somebody's home: cameras write it into the file, and
 * whoever saves a post has it. A file that can't be read through goes as it is.
 */
export async function withoutPlace(picked: LocalFile): Promise<LocalFile> {
  const file = fileOf(picked.path)
  if (!file) return picked
  try {
    const patches = (await notesOfPhoto(file)) ?? (await placesOfFilm(file)).patches
    if (!patches.length) return picked
    const { name, type, lastModified } = file
    const clean = registerFile(new File(patched(file, patches), name, { type, lastModified }))
    await removeFile(picked.path)
    return clean
  } catch (error) {
    console.warn('The file goes as it is', error)
    return picked
  }
}

/** What stays is only referred to: a long film never stands in memory. */
function patched(file: File, patches: Patch[]): BlobPart[] {
  let done = 0
  const parts = patches.flatMap(({ start, bytes }) => {
    const before = file.slice(done, start)
    done = start + bytes.length
    return [before, bytes]
  })
  return [...parts, file.slice(done)]
}
