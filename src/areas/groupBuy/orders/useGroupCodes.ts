import { selectPayTypePicGroupon } from '@/api/groupon'
import { useCollectionCodes } from '@/commerce/checkout/useCollectionCodes'

/** The leaders' own codes of some group-buys. */
export const useGroupCodes = () => useCollectionCodes(selectPayTypePicGroupon)
