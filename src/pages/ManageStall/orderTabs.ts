import type { Booth } from '@/api/booth'
import { stallKind, stallOrderState } from '@/utils/codes'

export const orderTabs = {
  全部: null,
  待支付: stallOrderState.unpaid,
  待核销: stallOrderState.toVerify,
  已过号: stallOrderState.passed,
  待收货: stallOrderState.verified,
  已完成: stallOrderState.done,
}

/** Nobody is passed over where nobody stands in a line. */
export const showsTab = ({ status }: { status: number | null }, stall: Booth | undefined) =>
  status !== stallOrderState.passed || stall?.type === stallKind.queue
