import { createApp, watch, type Component } from 'vue'
import { topPage } from './page/stack'

/**
 * Shows a component above the pages until it sends `close`, and resolves with what it sent.
 * The user's back, every change of page and the signal close it with nothing.
 */
export function openLayer<Answer>(
  component: Component,
  props: Record<string, unknown>,
  signal?: AbortSignal,
): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    // On a slow line the component comes when nobody wants it any more.
    if (signal?.aborted) return resolve(undefined)
    const host = document.createElement('div')
    const guards = topPage()?.backGuards
    const holdBack = (by: 'user' | 'code') => {
      close()
      return by === 'user'
    }

    const giveUp = () => close()
    function close(answer?: Answer) {
      signal?.removeEventListener('abort', giveUp)
      stopWatching()
      if (guards?.includes(holdBack)) guards.splice(guards.indexOf(holdBack), 1)
      app.unmount()
      host.remove()
      resolve(answer)
    }

    const app = createApp(component, { ...props, onClose: close })
    const stopWatching = watch(
      () => topPage()?.id,
      () => close(),
    )
    guards?.push(holdBack)
    signal?.addEventListener('abort', giveUp)
    // Inside the app's column, so that a wide screen frames it like a page.
    ;(document.getElementById('app') ?? document.body).append(host)
    app.mount(host)
  })
}
