/** When a group-buy closes, as lists write it. */
export const closingText = (endTime: string | null | undefined) => endTime || '永久开团'

/** The same where there is little room. */
export const closingMinute = (endTime: string | null | undefined) => closingText(endTime).replace(/(:\d\d):\d\d$/, '$1')
