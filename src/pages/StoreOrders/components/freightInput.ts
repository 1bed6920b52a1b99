import { plainYuan, toFen } from '@/utils/money'
import { cleanTyped, typedNumber } from '@/utils/numberRule'

const most = 9999

const rule = { decimals: 2, max: most }

/** Cleans a freight while it is typed. */
export const freightInputRule = (typed: string) => cleanTyped(typed, rule)

/** What has been typed, at rest. */
export const typedFreight = (typed: string) => formatFreight(typedNumber(typed, rule))

/** A freight as its field shows it at rest: between 0 and the most, as short as it allows. */
export const formatFreight = (yuan: number | string) => plainYuan(Math.min(Math.max(toFen(yuan), 0), toFen(most)))
