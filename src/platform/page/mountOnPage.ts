import { createApp, shallowRef, type VNode } from 'vue'
import { pageKey, type PageHandle } from './usePage'

/** For tests: draws something as if it stood on an open page. Answers the page's element, popups included. */
export function mountOnPage(render: () => VNode) {
  const element = document.body.appendChild(document.createElement('div'))
  const page = {
    entry: { route: {}, backGuards: [] },
    element: shallowRef(element),
    shown: shallowRef(true),
    retries: new Set(),
  }
  createApp({ render })
    .provide(pageKey, page as unknown as PageHandle)
    .mount(element.appendChild(document.createElement('div')))
  return element
}
