import { expect, it } from 'vitest'
import { levelNumber, levelOf, memberRules } from './levels'

it('ends each member level where the next begins', () => {
  const rules = [0, '100', 1000, '即将开放'].map((levelCondition, index) => ({ userLevel: index + 1, levelCondition }))
  expect(memberRules(rules).map(({ condition }) => condition)).toEqual([
    '0元 ≤ 金额 < 100元',
    '100元 ≤ 金额 < 1,000元',
    '1,000元 ≤ 金额 < 即将开放元',
    '金额 ≥ 即将开放元',
  ])
})

it('shows no level that there can’t be', () => {
  expect(['3', '12', undefined, '', 'abc', '0', '-2', '1.5'].map(levelOf)).toEqual([3, 12, 1, 1, 1, 1, 1, 1])
})

it('groups numbers and keeps three decimals', () => {
  expect([1234567.89012, '', null, undefined].map(levelNumber)).toEqual(['1,234,567.89', '0', '0', '0'])
})
