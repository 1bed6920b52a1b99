import type { GrouponDeliveryOrder } from '@/api/grouponDeliveryOrder'
import { openPage } from '@/platform/page'

/** Where a parcel has been; nothing opens while it has no number. A carrier without a name is told by its code. */
export const openTracking = ({ logisticsNo, logisticsCompanyName, logisticsCompany }: GrouponDeliveryOrder) =>
  logisticsNo
    ? openPage('/pages/LogisticsDetail/index', {
        id: logisticsNo,
        logisticsCompany: logisticsCompanyName || logisticsCompany,
      })
    : undefined
