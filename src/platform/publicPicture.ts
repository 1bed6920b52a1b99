import { fileOf, type LocalFile } from './files'
import { toast } from './messages'
import { withoutPlace } from './place'
import { asJpeg } from './shrinkPicture'

/**
 * A picked picture as others may get it: without the place where it was taken, and of a kind that every phone draws.
 * Undefined when this phone can't draw it: the user has been told then.
 */
export async function publicPicture(picked: LocalFile): Promise<LocalFile | undefined> {
  if (!(await isForFewPhones(picked))) return withoutPlace(picked)
  try {
    return await asJpeg(picked)
  } catch (error) {
    console.warn('The picture can’t be drawn', error)
    toast('这张图片无法显示，请换一张')
    return undefined
  }
}

/** HEIC and its like, whatever the file is called: all of them begin as films do. */
async function isForFewPhones({ path }: LocalFile) {
  const start = await fileOf(path)
    ?.slice(4, 8)
    .text()
    .catch(() => undefined)
  return start === 'ftyp'
}
