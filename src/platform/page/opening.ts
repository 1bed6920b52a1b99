import type { Component } from 'vue'
import type { Animation, Motion } from './stack'

/** Soon: as long as a page is half there, its words lie over those of the page beneath. */
const seen = { opacity: 1, offset: 0.2 }

const frames: Record<Exclude<Animation, 'none'>, Keyframe[]> = {
  'zoom-out': [{ opacity: 0, transform: 'scale(0.94)' }, seen, { opacity: 1, transform: 'none' }],
  'zoom-fade-out': [{ opacity: 0, transform: 'scale(0.86)' }, seen, { opacity: 1, transform: 'none' }],
  'slide-in-right': [{ transform: 'translateX(100%)' }, { transform: 'none' }],
}

/** Settles when the page stands; a browser in a background tab may cancel the motion, which counts as its end. */
export async function playOpening(element: HTMLElement, { animation, duration }: Motion) {
  if (animation === 'none' || matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const easing = 'cubic-bezier(0.2, 0.8, 0.3, 1)'
  await element.animate(frames[animation], { duration, easing }).finished.catch(() => undefined)
}

/**
 * Only what the page declares reaches it. Anything else would end up as an attribute of its root element,
 * and an address may come from a stranger's code or link.
 */
export function declaredQuery(page: Component, query: Record<string, string>) {
  const declared = 'props' in page && page.props ? page.props : {}
  const names: string[] = Array.isArray(declared) ? declared : Object.keys(declared)
  const unknown = Object.keys(query).filter((name) => !names.includes(name))
  if (import.meta.env.DEV && unknown.length) console.warn('The page declares no query named', ...unknown)
  return Object.fromEntries(names.filter((name) => name in query).map((name) => [name, query[name]]))
}
