import { platformName } from './device'

/** Closes the splash, and keeps the update that got this far. */
export async function onHomePageReady(): Promise<void> {
  if (!__PHONE__) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide().catch(() => undefined)
  const { settleUpdate } = await import('./hotUpdate')
  await settleUpdate()
}

/** iOS sometimes stays in full-screen mode after its own choosers and players. */
export async function leaveFullscreen(): Promise<void> {
  if (!__PHONE__) return
  const { StatusBar } = await import('@capacitor/status-bar')
  await StatusBar.show().catch(() => undefined)
}

/** Pages reach up beneath the status bar, but Android's older web views don't tell them how tall it is. */
export async function keepClearOfStatusBar(): Promise<void> {
  if (!__PHONE__ || platformName() !== 'android') return
  const { StatusBar } = await import('@capacitor/status-bar')
  const { height } = await StatusBar.getInfo()
  document.documentElement.style.setProperty('--safe-top', `${height}px`)
}

/** Hides the bar with arrows and "Done" above the soft keyboard. All pages share one web view, so once is enough. */
export async function applyIosSoftInputFix(): Promise<void> {
  if (!__PHONE__ || platformName() !== 'ios') return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: false }).catch(() => undefined)
}
