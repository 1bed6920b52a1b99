import { beforeEach, expect, test, vi } from 'vitest'
import { getAllCompaniesLogistics } from '@/api/logistics'
import { useCarrier } from './useCarrier'

vi.mock('@/api/logistics', () => ({ getAllCompaniesLogistics: vi.fn() }))
vi.mock('@/api/reasonText', () => ({ toastTimeout: () => undefined }))

/** What the server is asked, to be answered when the test says so. */
const asked: { number: string; answer: (name?: string) => void; fail: () => void }[] = []
beforeEach(() => {
  asked.length = 0
  vi.mocked(getAllCompaniesLogistics).mockImplementation(
    (number) =>
      new Promise((resolve, reject) => {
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

  form.logisticsNo = 'unknown'
  const unmatched = settled()
  asked[1]!.answer()
  expect([await unmatched, form.logisticsCompanyCode]).toEqual([true, 'HO'])

  form.logisticsNo = 'B2'
  const lost = settled()
  asked[2]!.fail()
  expect(await lost).toBe(false)
  const again = settled()
  asked[3]!.answer('燕子')
  expect([await again, form.logisticsCompanyCode]).toEqual([true, '燕子'])
})
