import { shallowRef } from 'vue'

/** Whether the app is in the foreground. */
export const appShown = shallowRef(globalThis.document?.visibilityState !== 'hidden')

globalThis.document?.addEventListener('visibilitychange', () => {
  appShown.value = document.visibilityState !== 'hidden'
})
