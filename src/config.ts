import { version } from '../package.json'
import { originIn, serverOrigin } from './platform/serverOrigin'

const env = import.meta.env
/** An address bar shows none, and no link works without. */
const withScheme = (site: string) => (site.includes('://') ? site : `https://${site}`)

export const config = {
  baseUrl: `${serverOrigin}/app`,
  appInfo: {
    name: 'Pellu',
    version: '1.0.0',
    logo: '/static/images/logo/72x72.png',
    OfficialWebsite: withScheme(env.VITE_OFFICIAL_WEBSITE || serverOrigin),
  },
  /** Shows how to reach the people who help. */
  contactPicture: env.VITE_CONTACT_PICTURE ?? '/static/images/contact.png',
  /** Behind the app's name on the picture of a schedule. */
  scheduleShareLogo: env.VITE_SCHEDULE_SHARE_LOGO ?? '/static/images/default-background.png',
  aliAuth: {
    androidSecret: env.VITE_ALI_AUTH_ANDROID_SECRET ?? '',
    iosSecret: env.VITE_ALI_AUTH_IOS_SECRET ?? '',
  },
  /** 19 ASCII characters, the same in every build whose share commands are to be read by the others. */
  shareCommandKey: env.VITE_SHARE_COMMAND_KEY ?? 'pellu-share-command',
  map: {
    origin: originIn(env.VITE_MAP_ORIGIN) || `${serverOrigin}/map`,
    key: env.VITE_MAP_KEY ?? '',
  },
}

/** What the update check compares with the server's latest record. */
export const buildVersion = version
