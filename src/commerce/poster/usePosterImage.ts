import { nextTick, ref, watch, type Ref } from 'vue'
import { registerFile } from '@/platform/files'
import { viewToImage } from '@/platform/viewToImage'
import { wait } from '@/platform/wait'
import { eachOf } from '@/utils/eachOf'

const readAsDataUrl = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })

/** Ends after `time` ms: whoever tries again must not wait for the same picture that never comes. */
async function download(address: string, time: number) {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), time)
  try {
    const answer = await fetch(address, { signal: abort.signal })
    if (!answer.ok) throw new Error(`No picture: ${answer.status}`)
    return await readAsDataUrl(await answer.blob())
  } finally {
    clearTimeout(timer)
  }
}

const downloadsAtOnce = 6
/** The browser lays the view out and draws its pictures, ms. */
const pause = 100
/** Whoever waits longer would take the app for dead, ms. */
const patience = 30_000
/** Pictures that can be done without keep nobody waiting so long, ms: one alone, and all together. */
const patienceForOne = 8000
const patienceForAll = 20_000

interface PosterImageOptions {
  /** A picture that can't be had becomes an empty address, and the view draws another; else there is no poster without it. */
  forgiving?: boolean
  /** What else is to come into the view, once its pictures are there. */
  build?: () => Promise<unknown>
  /** See `viewToImage`. */
  sharpness?: number
}

/**
 * Makes a picture of a view whose own pictures come from the net. Each is fetched once; while they are on their way, every
 * caller waits for the same preparation, and a failed one is tried again by the next.
 */
export function usePosterImage(
  view: Readonly<Ref<HTMLElement | undefined>>,
  addresses: () => readonly string[],
  { forgiving = false, build, sharpness }: PosterImageOptions = {},
) {
  /** What to draw for an address. */
  const pictures = ref<Record<string, string>>({})
  let preparing: Promise<void> | undefined
  // At once: a popup opens in the same moment in which it is given something else to draw.
  watch(
    () => addresses().join('\n'),
    () => (preparing = undefined),
    { flush: 'sync' },
  )

  async function prepare() {
    const missing = [...new Set(addresses())].filter(
      (one) => one && !/^data:image\//i.test(one) && !pictures.value[one],
    )
    const found: Record<string, string> = {}
    const started = Date.now()
    await eachOf(missing, downloadsAtOnce, async (one) => {
      const left = started + patienceForAll - Date.now()
      if (forgiving) found[one] = await download(one, Math.min(patienceForOne, left)).catch(() => '')
      else found[one] = await download(one, patience)
    })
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
    await build?.()
    return registerFile(await viewToImage(view.value!, sharpness), 'poster.png').path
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
