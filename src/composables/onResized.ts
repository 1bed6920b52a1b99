import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/**
 * Follows the size of an element, from its first one on. In the next frame: what is drawn while the browser still tells of
 * sizes may change them again, and it gives up with an error.
 */
export function onResized(element: Ref<HTMLElement | undefined>, follow: () => unknown) {
  const observer = new ResizeObserver(() => requestAnimationFrame(() => element.value && follow()))
  onMounted(() => observer.observe(element.value!))
  onBeforeUnmount(() => observer.disconnect())
}
