import type { CapacitorConfig } from '@capacitor/cli'
import { isTrial } from './scripts/phone/trial.ts'

/** What the native projects declare beside this stands in scripts/phone. */
const config: CapacitorConfig = {
  appId: 'com.halvorn.pellu',
  appName: 'Pellu',
  webDir: 'dist',
  backgroundColor: '#f1f1f1',
  // A page that came by https would load no picture of such a backend.
  server: isTrial ? { cleartext: true, androidScheme: 'http' } : {},
  plugins: {
    // Calls leave through the phone's own network stack: a backend needs to allow no other origin for them.
    CapacitorHttp: { enabled: true },
    // The home page closes it once it stands; the limit is for a start that fails.
    SplashScreen: {
      launchAutoHide: true,
      launchShowDuration: 5000,
      backgroundColor: '#dbe9ff',
      showSpinner: true,
      spinnerColor: '#629bf0',
    },
    // Pages draw beneath it. "LIGHT" means dark text; the colour shows where a phone can't draw beneath.
    StatusBar: { overlaysWebView: true, style: 'LIGHT', backgroundColor: '#F8F8F8' },
    // Android doesn't shrink a page that reaches beneath the status bar when the keyboard opens.
    Keyboard: { resizeOnFullScreen: true },
    LocalNotifications: { smallIcon: 'ic_notification', iconColor: '#437cf0' },
  },
}

export default config
