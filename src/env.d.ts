/// <reference types="vite/client" />

/** True in a phone build: the shell's plugins are there, the device panel is not. */
declare const __PHONE__: boolean

/** The phone shell puts it on the page before any script of the app runs. */
declare const Capacitor: {
  getPlatform(): 'ios' | 'android' | 'web'
  isPluginAvailable(name: string): boolean
}

interface ImportMetaEnv {
  /** Origin of the backend; the page's own origin when missing. */
  readonly VITE_SERVER_ORIGIN?: string
  /** Site with a browser build of the app: shared links open their page there. The server's origin when missing. */
  readonly VITE_OFFICIAL_WEBSITE?: string
  /** Address of the picture on the contact page; a drawing that leads to the feedback form when missing. */
  readonly VITE_CONTACT_PICTURE?: string
  /** Address of the picture behind the app's name on a schedule's poster; a sky in blossom when missing. */
  readonly VITE_SCHEDULE_SHARE_LOGO?: string
  readonly VITE_ALI_AUTH_ANDROID_SECRET?: string
  readonly VITE_ALI_AUTH_IOS_SECRET?: string
  readonly VITE_SHARE_COMMAND_KEY?: string
  /** Public half (JWK text) of the key that signs hot-update packages. */
  readonly VITE_PACKAGE_PUBLIC_KEY?: string
  /** Origin of the map service; "/map" of the backend when missing. */
  readonly VITE_MAP_ORIGIN?: string
  readonly VITE_MAP_KEY?: string
}
