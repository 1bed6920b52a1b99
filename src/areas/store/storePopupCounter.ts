import { countPopups } from '@/commerce/front/openPopups'

/** The popups of all pages on which stores are visited. */
export const storePopupCounter = countPopups()
