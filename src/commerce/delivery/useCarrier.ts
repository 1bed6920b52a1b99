import { reactive } from 'vue'
import { getAllCompaniesLogistics } from '@/api/logistics'
import type { LogisticsCompany } from '@/api/logisticsCompany'
import { quietly } from '@/api/quietly'
import { doubleTap } from '@/platform/doubleTap'
import { toast } from '@/platform/messages'
import { wait } from '@/platform/wait'

/** The number of a parcel and its carrier, which the number itself tells, or the seller. */
export function useCarrier() {
  const form = reactive({ logisticsNo: '', logisticsCompany: '', logisticsCompanyCode: '' })
  const number = () => form.logisticsNo.trim()

  /** The number that the carrier was found for, or somebody picked it for. */
  let taken: { number: string; byHand: boolean } | undefined
  /** The last number that was looked up. */
  let known: { number: string; answer: Promise<boolean> } | undefined
  /** The number for which the seller was asked to look at another's carrier. */
  let doubtedFor: string | undefined

  function take(byHand: boolean, name = '', code = '') {
    taken = { number: number(), byHand }
    form.logisticsCompany = name
    form.logisticsCompanyCode = code
  }

  const pick = ({ companyName, companyCode }: Partial<LogisticsCompany>) => take(true, companyName, companyCode)
  const isPickedFor = (wanted: string) => taken?.byHand && taken.number === wanted

  /** Asks whose parcel the number may be. An answer counts for the number that stands there when it comes. */
  function detect() {
    const wanted = number()
    if (wanted) known = { number: wanted, answer: ask(wanted) }
  }

  /** Where nobody could say, the seller picks the carrier: that is no failure to speak of. */
  async function ask(wanted: string) {
    try {
      const { data } = await quietly(() => getAllCompaniesLogistics(wanted))
      const match = data?.[0]
      if (match && wanted === number() && !isPickedFor(wanted)) take(false, match.name || match.comCode, match.comCode)
      return true
    } catch {
      if (known?.number === wanted) known = undefined
      return false
    }
  }

  /**
   * Waits until the carrier is that of the number. While nobody can say whose it is, one that was picked by hand counts;
   * false where it was found for another number, once.
   */
  async function settled(): Promise<boolean> {
    const wanted = number()
    if (!wanted || taken?.number === wanted) return true
    if (known?.number !== wanted) detect()
    const isKnown = await known!.answer
    if (wanted !== number()) return settled()
    const isOfAnother = taken && !taken.byHand && taken.number !== wanted
    if (isKnown || !isOfAnother || doubtedFor === wanted) return true
    doubtedFor = wanted
    toast('没能查到快递公司，请核对后再次确认')
    // The second half of a double tap confirms nothing.
    await wait(doubleTap)
    return false
  }

  /** What is still missing. */
  const mistake = () => (!number() ? '请输入快递单号' : !form.logisticsCompanyCode ? '请选择快递公司' : '')

  return { form, pick, detect, settled, mistake }
}
