import { openPage } from '@/platform/page'

interface Parcel {
  logisticsNo?: string | null
  logisticsCompanyName?: string | null
  logisticsCompany?: string | null
}

/** Where a parcel has been; nothing opens while it has no number. A carrier without a name is told by its code. */
export const openTracking = ({ logisticsNo, logisticsCompanyName, logisticsCompany }: Parcel) =>
  logisticsNo
    ? openPage('/pages/LogisticsDetail/index', {
        id: logisticsNo,
        logisticsCompany: logisticsCompanyName || logisticsCompany,
      })
    : undefined
