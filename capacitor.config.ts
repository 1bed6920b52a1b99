import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'com.halvorn.pellu',
  appName: 'Pellu',
  webDir: 'dist',
  backgroundColor: '#f1f1f1',
  plugins: {
    // The backend answers no cross-origin requests, so calls leave through the phone's own network stack.
    CapacitorHttp: { enabled: true },
    // The app closes it itself once its first page stands; the limit is for a start that fails.
    SplashScreen: { launchAutoHide: true, launchShowDuration: 5000, backgroundColor: '#dbe9ff', showSpinner: false },
  },
}

export default config
