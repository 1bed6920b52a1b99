import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Browser, type BrowserContext } from '@playwright/test'

/** The system's Chromium: from a setting, else from the PATH. */
export function chromiumPath() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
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

/** Signs a sample person in by the server and leaves the session where the app looks for it at its start. */
export async function signIn(context: BrowserContext, url: string, phone: string) {
  const answer = await context.request.post(`${url}/app/v1/system/user/userLogin`, {
    data: { phone, phoneCode: '86', password: samplePassword },
  })
  const { data: tokens, message } = await answer.json()
  if (!tokens?.accessToken) throw new Error(`${phone} could not sign in: ${message}`)
  const record = await context.request.post(`${url}/app/v1/system/user/getUserInfo`, {
    headers: { Authorization: `Bearer ${tokens.accessToken}` },
  })
  const { data: userInfo } = await record.json()
  await writeStorage(context, url, { token: tokens.accessToken, refreshToken: tokens.refreshToken, userInfo })
  return { ...tokens, userInfo }
}

/** Writes into the app's storage from outside, before the app starts. */
export async function writeStorage(context: BrowserContext, url: string, entries: Record<string, unknown>) {
  const page = await context.newPage()
  await page.goto(`${url}/static/images/logo/72x72.png`)
  await page.evaluate(
    (values) =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open('pellu', 1)
        opening.onupgradeneeded = () => opening.result.createObjectStore('entries')
        opening.onerror = () => reject(opening.error)
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('entries', 'readwrite')
          for (const [key, value] of Object.entries(values)) {
            transaction.objectStore('entries').put(JSON.stringify(value), key)
          }
          transaction.oncomplete = () => {
            opening.result.close()
            resolve()
          }
        }
      }),
    entries,
  )
  await page.close()
}
