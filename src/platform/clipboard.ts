import { platformName } from './device'
import { nativePlugin } from './nativePlugin'
import { storage } from './storage'
import { wait } from './wait'

/** Only iPhones have it, and need it. */
const native = /* @__PURE__ */ nativePlugin<{ changeCount(): Promise<{ count: number }> }>('PelluClipboard')
const readCountKey = 'clipboardReadCount'

/**
 * The clipboard's text; empty when there is none or the system doesn't let us read it. An iPhone asks its user each time
 * about what another app has copied, so there each text comes once.
 */
export async function readClipboard(): Promise<string> {
  try {
    if (!__PHONE__) {
      await windowFocused()
      return await navigator.clipboard.readText()
    }
    // Unlike a browser, a web view may never tell of its focus.
    if (platformName() === 'android') await Promise.race([windowFocused(), wait(1000)])
    if (native.isBuiltIn()) {
      const { count } = await native.call('changeCount')
      if (count === storage.get(readCountKey)) return ''
      storage.set(readCountKey, count)
    }
    const { Clipboard } = await import('@capacitor/clipboard')
    const { type, value } = await Clipboard.read()
    return type.startsWith('text') ? value : ''
  } catch {
    return ''
  }
}

/** Browsers and Android let only the focused window read, and what comes back is shown a moment before it has the focus. */
const windowFocused = () =>
  document.hasFocus() || new Promise((resolve) => window.addEventListener('focus', resolve, { once: true }))

/** Rejects when the system refuses. */
export async function writeClipboard(text: string): Promise<void> {
  if (__PHONE__) {
    const { Clipboard } = await import('@capacitor/clipboard')
    return Clipboard.write({ string: text })
  }
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  copyBySelection(text)
}

/** Pages that came over plain http have no clipboard object: a phone that tries a developer's machine, for one. */
function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('复制失败')
}
