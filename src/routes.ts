import type { Component } from 'vue'
import type { Motion, PageRoute } from '@/platform/page'
import { tabPages } from './pagePaths'
import { pageTitles } from './pageTitles'

const still: Motion = { animation: 'none', duration: 0 }
const zoom: Motion = { animation: 'zoom-out', duration: 260 }
const slide: Motion = { animation: 'slide-in-right', duration: 260 }
const sliding = ['/pages/article/article', '/pages/article/video']

type Loader = () => Promise<{ default: Component }>

const loaders = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', '!./pages/**/components/**'])

/** Stands in for a page whose area is not built yet. */
const loadPlainPage: Loader = () => import('./components/PlainPage/PlainPage.vue')

const loaderOf = (path: string): Loader => (loaders[`.${path}.vue`] as Loader | undefined) ?? loadPlainPage

export const routes: ReadonlyMap<string, PageRoute> = new Map(
  Object.entries(pageTitles).map(([name, title]) => {
    const path = `/pages/${name}`
    const tab = tabPages.includes(path)
    const motion = tab ? still : sliding.includes(path) ? slide : zoom
    const background = path === '/pages/article/video' ? '#1a1a1a' : undefined
    const staysOnSwipe = path === '/pages/StallOrderdetails/index'
    const load = async () => (await loaderOf(path)()).default
    return [path, { path, title, tab, motion, background, staysOnSwipe, load }]
  }),
)
