import { watch } from 'vue'
import { appShown } from './app'

/** After so many milliseconds a lost picture is asked for again: soon, then now and then, for two minutes. */
const pauses = [2_000, 5_000, ...Array.from({ length: 11 }, () => 10_000)]

interface Loss {
  address: string | null
  tries: number
  timer?: ReturnType<typeof setTimeout>
}
const losses = new Map<HTMLImageElement, Loss>()

/** With the same address alone some web views ask for nothing. */
function loadAgain(image: HTMLImageElement) {
  const address = image.getAttribute('src')
  image.removeAttribute('src')
  if (address) image.setAttribute('src', address)
}

function forget(image: HTMLImageElement) {
  clearTimeout(losses.get(image)?.timer)
  losses.delete(image)
}

function onError(image: HTMLImageElement) {
  const address = image.getAttribute('src')
  const before = losses.get(image)
  forget(image)
  // Its page may be gone by now.
  if (!image.isConnected) return
  const tries = before?.address === address ? before.tries : 0
  const timer = tries < pauses.length ? setTimeout(loadAgain, pauses[tries], image) : undefined
  losses.set(image, { address, tries: tries + 1, timer })
}

/** The network may be back. */
function loadAllAgain() {
  for (const image of [...losses.keys()]) {
    forget(image)
    loadAgain(image)
  }
}

/**
 * A picture that the network lost leaves its place empty, where the browser would draw a torn page, and comes by itself
 * as soon as it can.
 */
export function followLostPictures() {
  const follow = ({ type, target }: Event) => {
    if (!(target instanceof HTMLImageElement)) return
    target.toggleAttribute('data-broken', type === 'error')
    if (type === 'error') onError(target)
    else forget(target)
  }
  // The window never hears of a picture that has come.
  document.addEventListener('error', follow, true)
  document.addEventListener('load', follow, true)
  addEventListener('online', loadAllAgain)
  watch(appShown, (shown) => shown && loadAllAgain())
}
