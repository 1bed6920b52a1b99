/*
 * Plays the lookup of carriers by hand: each request is put into `asked` in the order it was made,
 * and the test answers or fails it by its index. So answers can overtake each other, and the
 * indexes also prove how many lookups were made up to then.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getAllCompaniesLogistics } from '@/api/logistics'
import { toast } from '@/platform/messages'
import { useCarrier } from './useCarrier'

vi.mock('@/api/logistics', () => ({ getAllCompaniesLogistics: vi.fn() }))
vi.mock('@/platform/messages', () => ({ toast: vi.fn() }))

/** What the server is asked, to be answered when the test says so. */
const asked: { number: string; answer: (name?: string) => void; fail: () => void }[] = []
beforeEach(() => {
  asked.length = 0
  vi.mocked(getAllCompaniesLogistics).mockImplementation(
    (number) =>
      new Promise((resolve, reject) => {
        // No name means an empty list: the server did answer, but knows no carrier, which is not
        // the same as a failure.
        const answer = (name?: string) => resolve({ data: name ? [{ name, comCode: name }] : [] } as never)
        asked.push({ number, answer, fail: () => reject(new Error()) })
      }),
  )
})

const gull = { companyName: '海鸥', companyCode: 'HO' }

test('a corrected number goes out with its own carrier, however late the answers come', async () => {
  const { form, detect, settled } = useCarrier()
  form.logisticsNo = ' A1 '
  detect()
  form.logisticsNo = 'B2'
  const ready = settled()
  expect(asked.map(({ number }) => number)).toEqual(['A1', 'B2'])
  // The newer request is answered first. The late answer for A1 no longer fits the number in the
  // form and is dropped.
  asked[1]!.answer('燕子')
  asked[0]!.answer('白鸽')
  expect(await ready).toBe(true)
  expect(form.logisticsCompany).toBe('燕子')
})

test('what was picked by hand for a number stays, until another number says better', async () => {
  const { form, detect, pick, settled } = useCarrier()
  form.logisticsNo = 'A1'
  detect()
  pick(gull)
  asked[0]!.answer('白鸽')
  expect(await settled()).toBe(true)
  expect(form.logisticsCompanyCode).toBe('HO')

  // An empty answer counts as settled, so the carrier picked for A1 stays; only a match for B2
  // replaces it.
  form.logisticsNo = 'unknown'
  const unmatched = settled()
  asked[1]!.answer()
  expect([await unmatched, form.logisticsCompanyCode]).toEqual([true, 'HO'])

  form.logisticsNo = 'B2'
  const found = settled()
  asked[2]!.answer('燕子')
  expect([await found, form.logisticsCompanyCode]).toEqual([true, '燕子'])
})

test('while nobody can say whose a number is, the seller can, and one that was found for another is asked about once', async () => {
  const { form, detect, pick, settled, mistake } = useCarrier()
  const confirm = (answer: () => void) => {
    const ready = settled()
    answer()
    return ready
  }
  form.logisticsNo = 'A1'
  // A failed lookup does not hold up `settled`; it is `mistake` that still asks for a carrier.
  expect([await confirm(() => asked[0]!.fail()), mistake()]).toEqual([true, '请选择快递公司'])
  detect()
  asked[1]!.answer('燕子')
  expect(await settled()).toBe(true)
  // Looked up again when the field is left: it stays what it was found to be.
  detect()
  asked[2]!.fail()
  expect(await settled()).toBe(true)
  expect(toast).not.toHaveBeenCalled()

  form.logisticsNo = 'B2'
  // The carrier in the form was found for A1, so the first confirmation of B2 is turned down. The
  // failed lookup is forgotten, hence the second confirmation asks again, as request 4, and passes
  // although that fails too.
  expect(await confirm(() => asked[3]!.fail())).toBe(false)
  expect(toast).toHaveBeenCalledExactlyOnceWith('没能查到快递公司，请核对后再次确认')
  expect([await confirm(() => asked[4]!.fail()), form.logisticsCompany]).toEqual([true, '燕子'])

  // A carrier picked by hand raises no doubt, even when the number changes afterwards and its
  // lookup fails.
  pick(gull)
  form.logisticsNo = 'C3'
  expect([await confirm(() => asked[5]!.fail()), form.logisticsCompany]).toEqual([true, '海鸥'])
})
