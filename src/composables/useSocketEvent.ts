import { onScopeDispose } from 'vue'
import { onSocketEvent } from '@/utils/socket'

/** Hears an event of the realtime connection for as long as the calling component lives, covered or not. */
export const useSocketEvent: typeof onSocketEvent = (event, handler) => {
  const off = onSocketEvent(event, handler)
  onScopeDispose(off)
  return off
}
