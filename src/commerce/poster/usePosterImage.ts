import { nextTick, ref, watch, type Ref } from 'vue'
import { registerFile } from '@/platform/files'
import { viewToImage } from '@/platform/viewToImage'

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

/** The browser lays the view out and draws its pictures, ms. */
const pause = 80
/** Whoever waits longer would take the app for dead, ms. */
const patience = 30_000

/**
 * Makes a picture of a view whose own pictures come from the net. Each is fetched once; while they are on their way, every
 * caller waits for the same preparation, and a failed one is tried again by the next.
 */
export function usePosterImage(view: Readonly<Ref<HTMLElement | undefined>>, addresses: () => readonly string[]) {
  /** What to draw for an address. */
  const pictures = ref<Record<string, string>>({})
  let preparing: Promise<void> | undefined
  watch(
    () => addresses().join('\n'),
    () => (preparing = undefined),
  )

  async function prepare() {
    const missing = [...new Set(addresses())].filter(
      (one) => one && !/^data:image\//i.test(one) && !pictures.value[one],
    )
    const found = await Promise.all(missing.map(async (one) => [one, await download(one)] as const))
    pictures.value = { ...pictures.value, ...Object.fromEntries(found) }
    await nextTick()
    await new Promise((resolve) => setTimeout(resolve, pause))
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
      new Promise<never>((_, reject) => setTimeout(() => reject(new Error('The picture takes too long')), patience)),
    ])

  return { pictureOf: (address = '') => pictures.value[address] ?? address, preload, render }
}
