import { reactive } from 'vue'
import { getAllCompaniesLogistics } from '@/api/logistics'
import type { LogisticsCompany } from '@/api/logisticsCompany'
import { toastTimeout } from '@/api/reasonText'

/** The number of a parcel and its carrier, which the number itself tells, or the seller. */
export function useCarrier() {
  const form = reactive({ logisticsNo: '', logisticsCompany: '', logisticsCompanyCode: '' })
  const number = () => form.logisticsNo.trim()

  /** The number for which somebody has picked the carrier by hand, and the one for which it was asked about. */
  let pickedFor: string | undefined
  let known: { number: string; answer: Promise<boolean> } | undefined

  function take(name = '', code = '') {
    form.logisticsCompany = name
    form.logisticsCompanyCode = code
  }

  function pick({ companyName, companyCode }: Partial<LogisticsCompany>) {
    pickedFor = number()
    take(companyName, companyCode)
  }

  /** Asks whose parcel the number may be. An answer counts for the number that stands there when it comes. */
  function detect() {
    const wanted = number()
    if (wanted) known = { number: wanted, answer: ask(wanted) }
  }

  async function ask(wanted: string) {
    try {
      const { data } = await getAllCompaniesLogistics(wanted)
      const match = data?.[0]
      if (match && wanted === number() && pickedFor !== wanted) {
        take(match.name || match.comCode, match.comCode)
        pickedFor = undefined
      }
      return true
    } catch (reason) {
      toastTimeout(reason)
      if (known?.number === wanted) known = undefined
      return false
    }
  }

  /** Waits until the carrier is that of the number; false when nobody could say whose it is. */
  async function settled(): Promise<boolean> {
    const wanted = number()
    if (!wanted || pickedFor === wanted) return true
    if (known?.number !== wanted) detect()
    const isKnown = await known!.answer
    return wanted === number() ? isKnown || pickedFor === wanted : settled()
  }

  /** What is still missing. */
  const mistake = () => (!number() ? '请输入快递单号' : !form.logisticsCompanyCode ? '请选择快递公司' : '')

  return { form, pick, detect, settled, mistake }
}
