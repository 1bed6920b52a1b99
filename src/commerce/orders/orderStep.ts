import type { ApiResponse } from '@/api/request'

/** What can be done to an order with one call, after a question where it can't be taken back. */
export interface OrderStep {
  title?: string
  question?: string
  call: () => Promise<ApiResponse>
  done: string
}

/** A button on an order; the main one is what its reader has most likely come for. */
export interface OrderButton {
  text: string
  main?: boolean
  act: () => unknown
}
