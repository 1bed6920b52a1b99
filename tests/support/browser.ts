import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Browser, type BrowserContext } from '@playwright/test'

/** The system's Chromium: from a setting, else from the PATH. The one without windows takes half of the processor's time. */
export function chromiumPath() {
  const names = [
    'chromium-headless-shell',
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
    'chrome',
  ]
  const found = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((file) => existsSync(file))
  return process.env.CHROMIUM_PATH ?? found
}

export const chromiumArguments = ['--disable-quic', '--disable-background-networking', '--disable-component-update']

export const openBrowser = (): Promise<Browser> =>
  chromium.launch({ executablePath: chromiumPath(), args: chromiumArguments })

export const samplePassword = 'pellu123'

/** Signs a sample person in by the server; answers what the app would keep of it. */
export async function fetchSession(url: string, phone: string) {
  const call = async (action: string, body: unknown, headers = {}) => {
    const answer = await fetch(`${url}/app/v1/system/user/${action}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify(body),
    })
    return answer.json()
  }
  const { data: tokens, message } = await call('userLogin', { phone, phoneCode: '86', password: samplePassword })
  if (!tokens?.accessToken) throw new Error(`${phone} could not sign in: ${message}`)
  const { data: userInfo } = await call('getUserInfo', {}, { Authorization: `Bearer ${tokens.accessToken}` })
  return { token: tokens.accessToken, refreshToken: tokens.refreshToken, userInfo }
}

/** Leaves a sample person's session where the app looks for it at its start. */
export const signIn = async (context: BrowserContext, url: string, phone: string) =>
  writeStorage(context, url, await fetchSession(url, phone))

/** Shares the app's origin without starting it. */
export const besideTheApp = (url: string) => `${url}/static/images/logo/72x72.png`

/** Writes into the app's storage from outside, before the app starts. */
export async function writeStorage(context: BrowserContext, url: string, entries: Record<string, unknown>) {
  const page = await context.newPage()
  await page.goto(besideTheApp(url))
  await page.evaluate(putEntries, entries)
  await page.close()
}

/** Runs in the browser. */
export const putEntries = (entries: Record<string, unknown>) =>
  new Promise<void>((resolve, reject) => {
    const opening = indexedDB.open('pellu', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('entries')
    opening.onerror = () => reject(opening.error)
    opening.onsuccess = () => {
      const transaction = opening.result.transaction('entries', 'readwrite')
      for (const [key, value] of Object.entries(entries)) {
        transaction.objectStore('entries').put(JSON.stringify(value), key)
      }
      transaction.oncomplete = () => {
        opening.result.close()
        resolve()
      }
    }
  })
