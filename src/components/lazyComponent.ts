import { defineAsyncComponent, h, type AsyncComponentLoader, type Component } from 'vue'
import PelluLoading from './PelluLoading/PelluLoading.vue'

const Waiting = () => h('div', { style: 'display: grid; flex: 1; place-items: center' }, h(PelluLoading))

/**
 * A part of a page that loads when it is first needed. A crowded hall's network may lose it, so it is asked for
 * again until it comes. `waiting` shows the loading picture meanwhile, for a part that fills its page.
 */
export const lazyComponent = <Part extends Component>(loader: AsyncComponentLoader<Part>, { waiting = false } = {}) =>
  defineAsyncComponent<Part>({
    loader,
    loadingComponent: waiting ? Waiting : undefined,
    onError: (_error, retry, _fail, attempts) => void setTimeout(retry, 1000 * Math.min(attempts, 5)),
  })
