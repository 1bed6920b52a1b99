import { leaveFullscreen } from '@/platform/screen'

/** iOS choosers open wrongly placed over an app in full-screen mode. */
export const exitIosFullscreen = leaveFullscreen
