import { nextTick, ref, watch, type Ref } from 'vue'
import { registerFile } from '@/platform/files'
import { viewToImage } from '@/platform/viewToImage'
import { eachOf } from '@/utils/eachOf'

const readAsDataUrl = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })

async function download(address: string) {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`No picture: ${answer.status}`)
  return readAsDataUrl(await answer.blob())
}

const downloadsAtOnce = 6
/** The browser lays the view out and draws its pictures, ms. */
const pause = 100
/** Whoever waits longer would take the app for dead, ms. */
const patience = 30_000
/** A picture that can be done without keeps nobody waiting so long, ms. */
const patienceForOne = 8000

const wait = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time))

/**
 * Makes a picture of a view whose own pictures come from the net. Each is fetched once; while they are on their way, every
 * caller waits for the same preparation, and a failed one is tried again by the next. `forgiving`: a picture that can't be
 * had becomes an empty address, and the view draws another; else there is no poster without it.
 */
export function usePosterImage(
  view: Readonly<Ref<HTMLElement | undefined>>,
  addresses: () => readonly string[],
  { forgiving = false } = {},
) {
  /** What to draw for an address. */
  const pictures = ref<Record<string, string>>({})
  let preparing: Promise<void> | undefined
  watch(
    () => addresses().join('\n'),
    () => (preparing = undefined),
  )

  const fetchOne = (address: string) =>
    forgiving
      ? Promise.race([download(address), wait(patienceForOne).then(() => '')]).catch(() => '')
      : download(address)

  async function prepare() {
    const missing = [...new Set(addresses())].filter(
      (one) => one && !/^data:image\//i.test(one) && !pictures.value[one],
    )
    const found: Record<string, string> = {}
    await eachOf(missing, downloadsAtOnce, async (one) => void (found[one] = await fetchOne(one)))
    pictures.value = { ...pictures.value, ...found }
    await nextTick()
    await wait(pause)
  }

  const preload = () =>
    (preparing ??= prepare().catch((error) => {
      preparing = undefined
      throw error
    }))

  async function draw() {
    await preload()
    return registerFile(await viewToImage(view.value!), 'poster.png').path
  }

  /** Answers the local file's path. */
  const render = () =>
    Promise.race([
      draw(),
      wait(patience).then(() => {
        throw new Error('The picture takes too long')
      }),
    ])

  return { pictureOf: (address = '') => pictures.value[address] ?? address, preload, render }
}
