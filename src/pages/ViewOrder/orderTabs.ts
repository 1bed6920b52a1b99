import { groupOrderState } from '@/utils/codes'

/** Orders on their way stand among all of them only. */
export const orderTabs = {
  全部: null,
  待支付: groupOrderState.unpaid,
  已支付: groupOrderState.paid,
  已关闭: groupOrderState.timedOut,
  已取消: groupOrderState.cancelled,
  待补价: groupOrderState.restDue,
  已补价: groupOrderState.restPaid,
  待排发: groupOrderState.toDispatch,
  已完成: groupOrderState.done,
}

/** What the backend always sends; a line without it must catch the eye. */
export const missingAmount = 99999
