import { expect, test } from 'vitest'
import { adjustedSettingsOf } from './adjustedSettings'

test.each([
  [{ adjustType: 1, adjustStandard: 0 }, 1, 1],
  [{ adjustType: 1, adjustStandard: 250 }, 1, 100],
  [{ adjustType: 1, adjustStandard: '' as never }, 1, 1],
  [{ adjustType: 1, adjustStandard: '12次' as never }, 1, 12],
  [{ adjustType: 0, adjustStandard: 5 }, 0, null],
  [{}, 0, null],
])('the position mode of %o', (record, adjustType, adjustStandard) => {
  expect(adjustedSettingsOf(record)).toMatchObject({ adjustType, adjustStandard })
})

test('what was never chosen protects the schedule; what was chosen stays', () => {
  expect(adjustedSettingsOf({ shipType: 1 })).toMatchObject({ grouponMemberConfig: 1, preemptionType: 1, shipType: 0 })
  expect(adjustedSettingsOf({ grouponMemberConfig: 0, preemptionType: 0 })).toMatchObject({
    grouponMemberConfig: 0,
    preemptionType: 0,
  })
})
