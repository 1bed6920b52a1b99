import { tabMemory } from './storage/tabMemory'

export type PlatformName = 'ios' | 'android' | 'web'

const triedPlatformKey = 'platform'

/** A browser can try the branches of a phone: "?platform=ios" before the "#", kept for the tab. */
function triedPlatform(): PlatformName {
  const asked = new URLSearchParams(location.search).get('platform')
  if (asked) tabMemory.set(triedPlatformKey, asked)
  const kept = asked ?? tabMemory.get(triedPlatformKey)
  return kept === 'ios' || kept === 'android' ? kept : 'web'
}

export const platformName = (): PlatformName => (__PHONE__ ? Capacitor.getPlatform() : triedPlatform())

/** Px that pages keep free for the status bar and the bottom edge's gesture bar. */
export function getSafeArea() {
  const styles = getComputedStyle(document.documentElement)
  const inset = (side: 'top' | 'bottom') => Number.parseFloat(styles.getPropertyValue(`--safe-${side}`)) || 0
  return { top: inset('top'), bottom: inset('bottom') }
}
