/** What buyers hear of money that is still to come. */
export const unpaidWords = '还没有付款，请及时支付'
export const restDueWords = '有新的尾款待支付'
