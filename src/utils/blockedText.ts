/** Why somebody reads nothing of another's: they have blocked the writer, or the writer has blocked them. */
export const blockedText = {
  byReader: '你已拉黑对方，无法查看对方的内容',
  byWriter: '由于对方设置，您无法查看对方的内容',
}
