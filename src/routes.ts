import type { Component } from 'vue'
import type { Motion, PagePath, PageRoute } from '@/platform/page'
import { pages } from './pages'

const still: Motion = { animation: 'none', duration: 0 }
const zoom: Motion = { animation: 'zoom-out', duration: 260 }
const slide: Motion = { animation: 'slide-in-right', duration: 260 }

const loaders = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', '!./pages/**/components/**'])

export const routes: ReadonlyMap<string, PageRoute> = new Map(
  [...pages].map(([path, { title = '', tab = false, slides, background, staysOnSwipe }]) => {
    const motion = tab ? still : slides ? slide : zoom
    const load = async () => (await loaders[`.${path}.vue`]!()).default
    return [path, { path: path as PagePath, title, tab, motion, background, staysOnSwipe, load }]
  }),
)

/** Posts keep the motion that their card asks for; every other page opens the same way, whoever opens it. */
export function motionOf(path: string, asked: Motion | undefined) {
  const facts = pages.get(path)
  return facts?.tab || facts?.slides ? asked : zoom
}
