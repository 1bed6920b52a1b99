import { shallowRef } from 'vue'

/** The soft keyboard takes its part of the screen: what stands at the foot of a page may make room. */
export const isKeyboardOpen = shallowRef(false)

/** Closes the keyboard. Not every phone leaves the field by itself when its back key or a button is pressed. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur?.()

/** Less than any keyboard takes, more than a browser's bars do. */
const leastKeyboard = 140

/**
 * Keeps the app in the part of the screen that the soft keyboard leaves free, with the form that is being filled
 * in view down to its button. A phone's web view shrinks by itself; in a browser on iOS only the visual viewport does.
 */
export function fitAboveKeyboard() {
  const viewport = window.visualViewport
  if (!viewport) return
  let height = viewport.height
  let tallest = height

  viewport.addEventListener('resize', () => {
    // Zooming shrinks the visual viewport too, but covers nothing.
    const zoomed = Math.abs(viewport.scale - 1) > 0.01
    const covered = zoomed ? 0 : Math.max(0, window.innerHeight - viewport.height)
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
    if (covered) window.scrollTo(0, 0)
    tallest = Math.max(tallest, viewport.height)
    isKeyboardOpen.value = !zoomed && tallest - viewport.height > leastKeyboard
    if (viewport.height < height) showFilledForm(viewport.height)
    height = viewport.height
  })
}

function showFilledForm(height: number) {
  const field = document.activeElement
  const form = field?.closest('form')
  const shown = form && form.offsetHeight <= height ? form : field
  shown?.scrollIntoView?.({ block: 'nearest' })
}
