import { CapacitorHttp, type HttpOptions } from '@capacitor/core'

/** The shell's own `fetch` sets no limit and hears no signal: what nobody waits for any more would still arrive. */
export const nativeRequest = ({ timeout = 60_000, ...options }: HttpOptions & { timeout?: number }) =>
  CapacitorHttp.request({ ...options, connectTimeout: timeout, readTimeout: timeout })
