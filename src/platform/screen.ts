import { platformName } from './device'
import { nativePlugin } from './nativePlugin'

interface ScreenPlugin {
  leaveFullscreen(): Promise<void>
  /** The bar with arrows and "Done" above the soft keyboard. */
  hideKeyboardBar(): Promise<void>
}

const native = /* @__PURE__ */ nativePlugin<ScreenPlugin>('PelluScreen')

export async function closeSplash(): Promise<void> {
  if (!__PHONE__) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide().catch(() => undefined)
}

/** iOS sometimes stays in full-screen mode after its own choosers and players. */
export async function leaveFullscreen(): Promise<void> {
  if (__PHONE__ && platformName() === 'ios') await native.call('leaveFullscreen').catch(() => undefined)
}

/** All pages share one web view, so once at the start is enough. */
export async function hideKeyboardBar(): Promise<void> {
  if (__PHONE__ && platformName() === 'ios') await native.call('hideKeyboardBar').catch(() => undefined)
}
