import { plainYuan, toFen } from '@/utils/money'
import { cleanTyped } from '@/utils/numberRule'

const most = 9999

/** Cleans a freight while it is typed. */
export const freightInputRule = (typed: string) => cleanTyped(typed, { decimals: 2, max: most })

/** A freight as its field shows it at rest: between 0 and the most, as short as it allows. */
export const formatFreight = (yuan: number | string) => plainYuan(Math.min(Math.max(toFen(yuan), 0), toFen(most)))
