import { drawPhoto } from './canvasBlob'
import { registerFile, type LocalFile } from './files'

/** Not worth the wait. */
const smallSize = 300 * 1024
/** As wide as a phone's screen. The shorter side counts, so that a long screenshot stays readable. */
const shortSide = 1080

/**
 * A photo as a phone shows it: a tenth of the camera's file, which takes minutes in a crowded hall.
 * The same file when there is nothing to gain, or when it is no picture that can be drawn.
 */
export async function shrinkPicture(file: LocalFile): Promise<LocalFile> {
  if (file.size <= smallSize) return file
  try {
    const content = await draw(file)
    return content.size < file.size ? registerJpeg(content, file) : file
  } catch (error) {
    console.warn('The picture goes as it is', error)
    return file
  }
}

/** The same of a picture that others could not see as it is. Rejects when this phone can't draw it either. */
export const asJpeg = async (file: LocalFile) => registerJpeg(await draw(file), file)

const registerJpeg = (content: Blob, { name }: LocalFile) => registerFile(content, name.replace(/\.\w+$/, '') + '.jpg')

async function draw({ path }: LocalFile) {
  const image = new Image()
  image.src = path
  await image.decode()
  const { naturalWidth: width, naturalHeight: height } = image
  const scale = Math.min(1, shortSide / Math.min(width, height))
  const size = [Math.round(width * scale), Math.round(height * scale)] as const
  return drawPhoto(...size, (pen) => pen.drawImage(image, 0, 0, ...size))
}
