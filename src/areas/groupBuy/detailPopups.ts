import { countPopups } from '@/commerce/front/openPopups'

/** The popups of all pages on which group-buys are bought. */
export const detailPopups = countPopups()
