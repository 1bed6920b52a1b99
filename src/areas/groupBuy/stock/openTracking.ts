import type { GrouponDeliveryOrder } from '@/api/grouponDeliveryOrder'
import { openPage } from '@/platform/page'

/** Where a parcel has been; nothing opens while it has no number. */
export const openTracking = ({ logisticsNo, logisticsCompanyName }: GrouponDeliveryOrder) =>
  logisticsNo
    ? openPage('/pages/LogisticsDetail/index', { id: logisticsNo, logisticsCompany: logisticsCompanyName })
    : undefined
