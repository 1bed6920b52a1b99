import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { useUserStore } from '@/stores/user'
import {
  clampInt,
  formatCountShort,
  formatCountWan,
  formatDate,
  formatDateSlash,
  formatMoney,
  getDistanceMeters,
  hasAuth,
  htmlToPreviewText,
  isCurrentUser,
  isTabPage,
  keepRichTextSpaces,
  maxPrice,
  maxStock,
  maxWeight,
  sanitizeMoneyInput,
  sanitizeWeightInput,
} from './validate'

describe('who and where', () => {
  beforeEach(() => setActivePinia(createPinia()))

  test('the signed-in user is known by a number or a text, and nobody by an empty id', () => {
    expect(isCurrentUser(12)).toBe(false)
    useUserStore().setUserInfo({ id: 12 })
    expect([12, '12', 13, 0, '', undefined].map(isCurrentUser)).toEqual([true, true, false, false, false, false])
    useUserStore().setUserInfo({ id: 0 })
    expect(isCurrentUser(0)).toBe(false)
  })

  test.each([
    ['0,1,2', 2, true],
    ['0,1,2', '1', true],
    ['0, 2', 2, false],
    ['12', 2, false],
    ['', '', false],
    [null, 1, false],
  ])('rights %j hold %j: %s', (rights, code, held) => {
    expect(hasAuth(rights, code)).toBe(held)
  })

  test('a tab page is known by its whole path', () => {
    expect(isTabPage('/pages/group/index')).toBe(true)
    expect(isTabPage('/pages/group/index?id=1')).toBe(false)
    expect(isTabPage('/pages/Setupstall/index')).toBe(false)
  })
})

test.each([
  [0, '0', '0'],
  [undefined, '0', '0'],
  ['', '0', '0'],
  [999, '999', '999'],
  [1500, '1500', '2千'],
  [9999, '9999', '10千'],
  [10000, '1.00万', '1万'],
  ['12345', '1.23万', '1万'],
  [250000000, '25000.00万', '3亿'],
])('the count %j shows as %s or, short, as %s', (count, wan, short) => {
  expect([formatCountWan(count), formatCountShort(count)]).toEqual([wan, short])
})

describe('dates', () => {
  test.each([
    ['2026-05-01', '2026-05-01'],
    ['2026-05-01 23:59:59', '2026-05-01'],
    ['2026/5/1 00:00', '2026-05-01'],
    [new Date(1999, 0, 2), '1999-01-02'],
    [new Date(1999, 0, 2).getTime(), '1999-01-02'],
    ['', ''],
    [null, ''],
    ['明天', ''],
  ])('%j is the day "%s"', (value, day) => {
    expect(formatDate(value)).toBe(day)
  })

  test('a day stays the same west of Greenwich', () => {
    vi.stubEnv('TZ', 'America/New_York')
    expect(formatDateSlash('2026-05-01')).toBe('2026/05/01')
    vi.unstubAllEnvs()
  })
})

test('distances are whole metres', () => {
  const hall = '121.306,31.192'
  expect(getDistanceMeters(hall, hall)).toBe(0)
  expect(getDistanceMeters('121,31', '121,32')).toBe(111319)
  expect(getDistanceMeters('0,0', '180,0')).toBe(20037508)
})

test.each([
  ['', ''],
  ['<p><IMG src="a.png"></p>', '[图片]'],
  ['<p>一</p><p>二<br/>三</p>\n<ul><li>四</li></ul>', '一 二 三 四'],
  ['<a href="9">@小鹿</a>&nbsp; 你好 &#39;&quot;', `@小鹿 你好 '"`],
  ['&amp;lt;', '<'],
  ['漫'.repeat(80), '漫'.repeat(80)],
  ['漫'.repeat(81), `${'漫'.repeat(80)}...`],
  [`${'漫'.repeat(79)}😀`, `${'漫'.repeat(79)}...`],
])('the preview of %j', (html, text) => {
  expect(htmlToPreviewText(html)).toBe(text)
})

test.each([
  ['<p>a   b c</p>', '<p>a&#160;&#160;&#160;b c</p>'],
  ['<p>a\r\nb\nc</p>', '<p>a<br/>b<br/>c</p>'],
  ['<b>一&nbsp;</b>  <i>二</i>', '<b>一&#160;</b>&#160;&#160;<i>二</i>'],
  ['a  b<img  src="x">c  d', 'a  b<img  src="x">c  d'],
])('the spaces of %j', (html, kept) => {
  expect(keepRichTextSpaces(html)).toBe(kept)
})

describe('goods inputs', () => {
  test.each([
    ['1a2.3.45', '12.34'],
    ['12.', '12.'],
    ['.5', '.5'],
    ['-3', '3'],
    [undefined, ''],
    ['123456', '99999.99'],
    ['99999.99', '99999.99'],
    ['12,50', '12.50'],
    ['1,250', '1250'],
  ])('typing %j as a price leaves %j', (typed, text) => {
    expect(sanitizeMoneyInput(typed, maxPrice)).toBe(text)
  })

  test('weights have one decimal and their own limit', () => {
    expect(sanitizeWeightInput('12.345')).toBe('12.3')
    expect(sanitizeWeightInput('1000', maxWeight)).toBe('999.9')
  })

  test.each([
    ['-3', '0.00'],
    ['abc', '0.00'],
    ['', '0.00'],
    [undefined, '0.00'],
    ['.5', '0.50'],
    [12, '12.00'],
    [100000, '99999.99'],
  ])('the amount %j becomes %s', (value, amount) => {
    expect(formatMoney(value, maxPrice)).toBe(amount)
  })

  test.each([
    ['abc', 1],
    [0, 1],
    [12.7, 12],
    ['12件', 12],
    [120000, 99999],
  ])('the quantity %j becomes %i', (value, quantity) => {
    expect(clampInt(value, 1, maxStock)).toBe(quantity)
  })
})
