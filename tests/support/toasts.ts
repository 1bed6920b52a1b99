import { expect, type BrowserContext, type Page } from '@playwright/test'

interface Toasts {
  /** All since the page was opened, the oldest first. */
  toasts: string[]
  /** So many of them a test has asked for, or passed over. */
  heard: number
}

/** A toast goes after two seconds, and a busy machine looks too late: here they stay. */
export const keepToasts = (context: BrowserContext) =>
  context.addInitScript(() => {
    const kept = Object.assign(window, { toasts: [] as string[], heard: 0 })
    let last = ''
    const look = () => {
      const text = document.querySelector('.message-layer [role=status]')?.textContent ?? ''
      if (text && text !== last) kept.toasts.push(text)
      last = text
    }
    new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true })
  })

/** Answers what has been said since the last question, up to the wanted text; that stays true while it is on screen. */
const hear = (page: Page, wanted: string) =>
  page.evaluate((text) => {
    const kept = window as unknown as Toasts
    const at = kept.toasts.indexOf(text, kept.heard)
    const news = kept.toasts.slice(kept.heard, at < 0 ? undefined : at + 1)
    if (at >= 0) kept.heard = at + 1
    return [...news, document.querySelector('.message-layer [role=status]')?.textContent ?? '']
  }, wanted)

/** The app says it now, or has done so since it was last asked. */
export const says = (page: Page, text: string) =>
  expect.poll(() => hear(page, text), { timeout: 20_000 }).toContain(text)

/** Asks for everything that the app has said from now on, in its order. */
export async function listen(page: Page) {
  const all = () => page.evaluate(() => (window as unknown as Toasts).toasts)
  const { length } = await all()
  return async () => (await all()).slice(length)
}
