import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { BrowserContext, Page } from '@playwright/test'
import { appFolder } from './appFolder'
import type { MemoryFiles } from './memoryFiles'
import { callHttp, fetchPlain } from './nativeHttp'
import { Refusal } from './refusal'

/**
 * Stands in for the native half of a phone build: Capacitor's own bridge script talks to it as it does to Android or to
 * an iPhone. Each answer has the shape that the plugin's native source gives it.
 */

type Options = Record<string, any>
interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Options
}

export interface ShellOptions {
  platform?: 'android' | 'ios'
  /** Where this test's own backend is. */
  backend: string
  /** What the last run left on the phone. */
  files: MemoryFiles
  /** Answers of the test's own: "PelluPayment.pay". They may throw a Refusal. */
  answers?: Record<string, (options: Options) => unknown>
  /** Plugins of this build that need a kit of their maker's: "PelluPayment". */
  kits?: (keyof typeof kitMethods)[]
  /** Android 11 and 12 ask before the app reads public documents by their full address: what the user says. */
  documentsAllowed?: boolean
  /** The tap on a notification that has started the app. */
  startedBy?: Options
  /** What the user has copied in another app before. */
  copiedOutside?: string
}

const mimeTypes: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

const modules = fileURLToPath(new URL('../../node_modules', import.meta.url))
export const phoneOrigin = 'https://localhost'
/** The backend that the tests' phone build names. */
export const builtFor = 'http://backend.test'
export const phoneBuild = fileURLToPath(new URL('../../dist-phone', import.meta.url))

/** Methods of each plugin. "addListener", "removeListener", "removeAllListeners" and the permissions' are everybody's. */
const pluginMethods: Record<string, string> = {
  CapacitorHttp: 'request get post put patch delete',
  CapacitorCookies: 'getCookies setCookie deleteCookie clearCookies clearAllCookies',
  WebView: 'getServerBasePath setServerAssetPath setServerBasePath persistServerBasePath',
  App: 'exitApp getInfo getLaunchUrl getState minimizeApp toggleBackButtonHandler',
  Browser: 'open close',
  Clipboard: 'write read',
  FileTransfer: 'downloadFile uploadFile',
  Filesystem: 'readFile writeFile appendFile deleteFile mkdir rmdir readdir getUri stat rename copy downloadFile',
  Geolocation: 'getCurrentPosition watchPosition clearWatch',
  Haptics: 'impact notification vibrate selectionStart selectionChanged selectionEnd',
  Keyboard: 'show hide setAccessoryBarVisible setStyle setResizeMode getResizeMode setScroll',
  LocalNotifications:
    'schedule cancel getPending areEnabled getDeliveredNotifications removeDeliveredNotifications ' +
    'removeAllDeliveredNotifications createChannel listChannels',
  SplashScreen: 'show hide',
  Share: 'canShare share',
  StatusBar: 'setStyle setBackgroundColor show hide getInfo setOverlaysWebView',
  Toast: 'show',
  BarcodeScanner: 'startScan stopScan readBarcodesFromImage scan isSupported openSettings',
  PelluAlbum: 'save',
  PelluDocuments: 'open',
  PelluSettings: 'openNotificationSettings',
  PelluSpeech: 'start speak stop voices',
}

const kitMethods = {
  PelluPayment: 'providers pay',
  PelluSignIn: 'providers signInWithWechat',
}

/** Its plugin keeps this event until somebody listens. */
const notificationTap = 'localNotificationActionPerformed'

const everybodys = 'checkPermissions requestPermissions removeAllListeners'

export async function openShell(context: BrowserContext, options: ShellOptions) {
  const { platform = 'android', backend, files, answers = {}, kits = [] } = options
  const calls: Call[] = []
  const listeners: (Call & { page: Page })[] = []
  /** `asked`: an iPhone asks its user before the app reads what another app has copied. */
  const clipboard = { text: undefined as string | undefined, isForeign: false, changeCount: 0, asked: [] as string[] }
  const copy = (text: string, isForeign: boolean) =>
    void Object.assign(clipboard, { text, isForeign, changeCount: clipboard.changeCount + 1 })
  if (options.copiedOutside) copy(options.copiedOutside, true)
  const keptTaps: unknown[] = options.startedBy ? [options.startedBy] : []
  /** The notifications that the phone shows, by their ids. */
  const tray = new Map<number, Options>()
  let offline = false
  let line = Promise.resolve(0)

  const folder = appFolder(phoneBuild, files, platform, () => {
    for (const page of context.pages()) void page.goto(phoneOrigin).catch(() => undefined)
  })

  const plugins = [
    ...Object.entries(pluginMethods),
    ...(platform === 'ios' ? [['PelluClipboard', 'changeCount'] as const] : []),
    ...kits.map((name) => [name, kitMethods[name]] as const),
  ]

  async function send(page: Page, { callbackId, pluginId, methodName }: Call, answer: Options) {
    // The page may have gone meanwhile.
    await page
      .evaluate(
        ([text, android]) => {
          const { androidBridge, Capacitor } = window as any
          if (android) androidBridge.onmessage({ data: text })
          else Capacitor.fromNative(JSON.parse(text))
        },
        [JSON.stringify({ callbackId, pluginId, methodName, ...answer }), platform === 'android'] as const,
      )
      .catch(() => undefined)
  }

  /** `notifyListeners` of a plugin. */
  async function tell(plugin: string, event: string, data: unknown = null) {
    const heard = listeners.filter((one) => one.pluginId === plugin && one.options.eventName === event)
    if (!heard.length && event === notificationTap) keptTaps.push(data)
    for (const { page, ...call } of heard) await send(page, call, { save: true, success: true, data })
    return heard.length
  }

  const reachable = () => {
    if (offline)
      throw new Refusal('Unable to resolve host "server": No address associated with hostname', 'UnknownHostException')
  }

  const tellEnd = (type: 'download' | 'upload', url: string, { length }: Buffer) =>
    tell('FileTransfer', 'progress', { type, url, bytes: length, contentLength: length, lengthComputable: true })

  const builtIn: Record<string, (options: Options) => unknown> = {
    ...Object.fromEntries(Object.entries(files.methods).map(([method, run]) => [`Filesystem.${method}`, run] as const)),
    ...folder.methods,
    'Filesystem.requestPermissions': () => ({ publicStorage: 'granted' }),
    'Filesystem.checkPermissions': () => ({ publicStorage: 'granted' }),
    'CapacitorHttp.request'(request) {
      reachable()
      return callHttp(request, line)
    },
    async 'FileTransfer.downloadFile'({ url, path, headers, progress }) {
      reachable()
      const answer = await fetchPlain(url, { headers })
      const content = Buffer.from(await answer.arrayBuffer())
      if (!answer.ok) throw transferError(answer, content)
      files.put(path, content)
      if (progress) await tellEnd('download', url, content)
      return { path }
    },
    async 'FileTransfer.uploadFile'({ url, path, headers, fileKey = 'file', mimeType, progress }) {
      reachable()
      const content = files.take(path)
      const form = new FormData()
      form.append(
        fileKey,
        new File([new Uint8Array(content)], decodeURIComponent(path.split('/').pop()), { type: mimeType }),
      )
      const answer = await fetchPlain(url, { method: 'POST', headers, body: form })
      const text = Buffer.from(await answer.arrayBuffer())
      if (!answer.ok) throw transferError(answer, text)
      if (progress) await tellEnd('upload', url, content)
      return {
        bytesSent: content.length,
        responseCode: String(answer.status),
        response: text.toString(),
        headers: Object.fromEntries(answer.headers),
      }
    },
    'Clipboard.write': ({ string }) => copy(string, false),
    'Clipboard.read'() {
      if (clipboard.text === undefined) throw new Refusal('There is no data on the clipboard')
      if (clipboard.isForeign) clipboard.asked.push(clipboard.text)
      return { value: clipboard.text, type: 'text/plain' }
    },
    'PelluClipboard.changeCount': () => ({ count: clipboard.changeCount }),
    'StatusBar.getInfo': () => ({ visible: true, style: 'LIGHT', color: '#F8F8F8', overlays: true, height: 32 }),
    'LocalNotifications.checkPermissions': () => ({ display: 'prompt' }),
    'LocalNotifications.requestPermissions': () => ({ display: 'granted' }),
    'LocalNotifications.areEnabled': () => ({ value: true }),
    'LocalNotifications.schedule'({ notifications }) {
      for (const notification of notifications) tray.set(notification.id, notification)
      return { notifications: notifications.map(({ id }: Options) => ({ id })) }
    },
    'LocalNotifications.removeDeliveredNotifications'({ notifications }) {
      for (const { id } of notifications) tray.delete(id)
    },
    'LocalNotifications.removeAllDeliveredNotifications': () => tray.clear(),
    'Geolocation.getCurrentPosition': () => ({
      timestamp: Date.now(),
      coords: {
        latitude: 31.23,
        longitude: 121.47,
        accuracy: 20,
        altitude: null,
        altitudeAccuracy: null,
        speed: null,
        heading: null,
      },
    }),
    'BarcodeScanner.readBarcodesFromImage': () => ({ barcodes: [] }),
    'BarcodeScanner.isSupported': () => ({ supported: true }),
    'PelluPayment.providers': () => ({ providers: ['alipay', 'weixin'] }),
    'PelluPayment.pay': () => ({ errMsg: 'requestPayment:ok' }),
    'PelluSignIn.providers': () => ({ providers: ['weixin'] }),
    'PelluSpeech.start': () => ({ status: 0 }),
    'PelluSpeech.voices': () => ({ voices: [{ id: 'zh-CN-a', name: 'zh-CN-a', language: 'zh-CN' }] }),
    'PelluSpeech.speak': () => ({ code: 0 }),
    async 'Browser.open'() {},
  }

  async function answer(page: Page, call: Call) {
    const { pluginId, methodName, callbackId, options: given } = call
    if (!pluginId || pluginId === 'Console') return
    calls.push(call)
    if (methodName === 'addListener') {
      listeners.push({ ...call, page })
      if (given.eventName === notificationTap)
        for (const tap of keptTaps.splice(0)) await tell(pluginId, notificationTap, tap)
      return
    }
    if (methodName === 'removeListener') {
      const at = listeners.findIndex((one) => one.callbackId === given.callbackId)
      if (at >= 0) listeners.splice(at, 1)
      return
    }
    if (methodName === 'removeAllListeners') {
      for (let at = listeners.length; at--;) if (listeners[at]!.pluginId === pluginId) listeners.splice(at, 1)
    }
    const name = `${pluginId}.${methodName}`
    try {
      if (options.documentsAllowed === false && pluginId === 'Filesystem' && !given.directory && isPublic(given.path)) {
        throw new Refusal('Unable to do file operation, user denied permission request.', 'OS-PLUG-FILE-0007')
      }
      const data = await (answers[name] ?? builtIn[name])?.(given)
      if (callbackId !== '-1') await send(page, call, { save: false, success: true, data: data ?? {} })
    } catch (error) {
      const { message, code, data } = error as Refusal
      if (!(error instanceof Refusal)) console.error(`The stand-in failed at ${name}`, error)
      await send(page, call, { save: false, success: false, error: { message, code, data } })
    }
  }

  await context.exposeBinding('toPhone', ({ page }, text: string) => void answer(page, JSON.parse(text)))

  const headers = plugins.map(([name, methods]) => ({
    name,
    methods: `${methods} ${everybodys} addListener removeListener`
      .split(' ')
      .map((method) => ({ name: method, rtype: /^(add|remove)Listener$/.test(method) ? undefined : 'promise' })),
  }))
  const bridge = await readFile(join(modules, '@capacitor/android/capacitor/src/main/assets/native-bridge.js'), 'utf8')
  await context.addInitScript({
    content: `if (window === top) {
      window.WEBVIEW_SERVER_URL = '${phoneOrigin}'
      ${
        platform === 'android'
          ? `window.androidBridge = { postMessage: (text) => window.toPhone(text) }
             window.CapacitorHttpAndroidInterface = { isEnabled: () => true }
             window.CapacitorCookiesAndroidInterface = { isEnabled: () => false }`
          : `Object.defineProperty(window, 'webkit', { configurable: true, value: { messageHandlers: { bridge: {
               // A real one refuses what can't be copied.
               postMessage: (data) => window.toPhone(JSON.stringify(structuredClone(data))),
             } } } })
             window.prompt = (text) => String(JSON.parse(text).type === 'CapacitorHttp')`
      }
      window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
      ${bridge}
      for (const { name, methods } of (Capacitor.PluginHeaders = ${JSON.stringify(headers)})) {
        const plugin = (Capacitor.Plugins[name] = { addListener: (event, callback) => Capacitor.addListener(name, event, callback) })
        for (const method of methods) if (method.rtype) plugin[method.name] = (options) => Capacitor.nativePromise(name, method.name, options)
      }
    }`,
  })

  /** Android's web view asks the shell for everything of the app's own origin. */
  await context.route(`${phoneOrigin}/**`, async (route) => {
    const request = route.request()
    const url = new URL(request.url())
    if (url.pathname === '/_capacitor_http_interceptor_') {
      try {
        reachable()
        const answer = await fetchPlain(url.searchParams.get('u')!, {
          method: request.method(),
          headers: sentHeaders(await request.allHeaders()),
        })
        const { 'content-encoding': _, 'content-length': __, ...rest } = Object.fromEntries(answer.headers)
        await route.fulfill({ status: answer.status, headers: rest, body: Buffer.from(await answer.arrayBuffer()) })
      } catch {
        await route.abort('connectionrefused').catch(() => undefined)
      }
      return
    }
    if (url.pathname.startsWith('/_capacitor_file_')) {
      const content = files.find(decodeURIComponent(url.pathname.slice('/_capacitor_file_'.length)))
      return route.fulfill(content ? { body: content } : { status: 404 })
    }
    // A path without an extension is the app's own page.
    const path = extname(url.pathname) ? decodeURIComponent(url.pathname) : '/index.html'
    const content = await folder.read(path)
    // The build names one backend, and each test has its own.
    const body = path.endsWith('.js') ? content?.toString().replaceAll(builtFor, backend) : content
    return route.fulfill(
      body ? { body, contentType: mimeTypes[extname(path)] ?? 'application/octet-stream' } : { status: 404 },
    )
  })

  return {
    files,
    calls,
    clipboard,
    tray,
    /** The user copies a text in another app. */
    copyOutside: (text: string) => copy(text, true),
    answers,
    tell,
    /** Arguments of every call so far: `of('PelluAlbum.save')`. */
    of: (name: string) =>
      calls.filter((call) => `${call.pluginId}.${call.methodName}` === name).map((call) => call.options),
    /** Android's back key, and the event that the App plugin adds. */
    async back(page: Page) {
      await tell('App', 'backButton', { canGoBack: true })
      await page.evaluate(() => (window as any).Capacitor.triggerEvent('backbutton', 'document'))
    },
    /** The user goes to another app, or comes back. Web views change `visibilityState` with it. */
    async show(page: Page, shown: boolean) {
      await tell('App', shown ? 'resume' : 'pause')
      await tell('App', 'appStateChange', { isActive: shown })
      await page.evaluate((visible) => {
        Object.defineProperty(document, 'visibilityState', {
          configurable: true,
          get: () => (visible ? 'visible' : 'hidden'),
        })
        Object.defineProperty(document, 'hidden', { configurable: true, get: () => !visible })
        document.dispatchEvent(new Event('visibilitychange'))
      }, shown)
    },
    /** What the app sends waits in the phone until the answer of this is called, with the time that has passed, ms. */
    holdLine() {
      let goOn = (_time: number) => {}
      line = new Promise<number>((resolve) => (goOn = resolve)).finally(() => void (line = Promise.resolve(0)))
      return goOn
    },
    async setOffline(value: boolean) {
      offline = value
      await context.setOffline(value)
    },
  }
}

export type Shell = Awaited<ReturnType<typeof openShell>>

const isPublic = (path: unknown) => typeof path === 'string' && path.startsWith('file:///storage/')

function sentHeaders(headers: Record<string, string>) {
  const kept = Object.entries(headers).filter(
    ([name]) => !/^(:|host$|connection$|accept-encoding$|sec-|origin$)/.test(name),
  )
  return Object.fromEntries(kept)
}

const transferError = (answer: Response, body: Buffer) =>
  new Refusal(answer.statusText, 'OS-PLUG-FLTR-0010', {
    code: 'OS-PLUG-FLTR-0010',
    message: answer.statusText,
    httpStatus: answer.status,
    body: body.toString(),
  })
