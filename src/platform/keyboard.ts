import { shallowRef } from 'vue'

/** The soft keyboard takes its part of the screen: what stands at the foot of a page may make room. */
export const isKeyboardOpen = shallowRef(false)

/** Closes the keyboard. Not every phone leaves the field by itself when its back key or a button is pressed. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur?.()

/** Less than any keyboard takes, more than a browser's bars do. */
const leastKeyboard = 140

/** No keyboard takes longer to go once its field has been left. */
const closing = 500

export const isWriting = () =>
  Boolean(document.activeElement?.matches('input:not([type=checkbox]):not([type=radio]), textarea, [contenteditable]'))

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
    // With no field in use the window itself has changed, as in split screen.
    tallest = isWriting() || isKeyboardOpen.value ? Math.max(tallest, viewport.height) : viewport.height
    isKeyboardOpen.value = !zoomed && tallest - viewport.height > leastKeyboard
    if (viewport.height < height) showFilledForm(viewport.height)
    height = viewport.height
  })

  // A window that has shrunk beneath a field doesn't grow again when that is left.
  let left: ReturnType<typeof setTimeout> | undefined
  addEventListener('focusout', () => {
    clearTimeout(left)
    left = setTimeout(() => {
      if (isWriting()) return
      tallest = viewport.height
      isKeyboardOpen.value = false
    }, closing)
  })
}

function showFilledForm(height: number) {
  const field = document.activeElement
  const form = field?.closest('form')
  if (form && form.offsetHeight <= height) form.scrollIntoView?.({ block: 'nearest' })
  // It may lie in a part of the form that scrolls by itself.
  field?.scrollIntoView?.({ block: 'nearest' })
}
