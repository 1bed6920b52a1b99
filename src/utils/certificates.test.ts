/*
 * Checks how typed certificate numbers and names are tidied, and which mistake is reported for
 * them.
 */
import { expect, it } from 'vitest'
import { nameMistake, readCertificate } from './certificates'

/**
 * Places in certificateTypes, which are also the codes.
 */
const [identityCard, residencePermit, homeCard, travelPermit] = [0, 1, 2, 3] as const

// Each row holds the type, what was typed, the number read from it and the mistake, empty when
// there is none. For 11010519491231002X the weighted sum is 167, which leaves 2 and so demands X.
// For A123456(3) it is 484, a multiple of 11; ending in 4 it is 485 and fails.
it.each([
  [identityCard, ' 11010519491231002x ', '11010519491231002X', ''],
  [identityCard, '110105491231002', '110105491231002', ''],
  // The first six figures are nobody's business here.
  [identityCard, '830000199201300014', '830000199201300014', ''],
  [identityCard, '110105194912310021', '110105194912310021', '身份证号码校验失败，请检查'],
  [identityCard, '1101051949123100', '1101051949123100', '请输入正确的身份证号码'],
  [identityCard, ' ', '', '请输入身份证号码'],
  [residencePermit, '810000199408230021', '810000199408230021', ''],
  [residencePermit, '11010519491231002X', '11010519491231002X', '请输入正确的港澳居民居住证号码'],
  [residencePermit, '810000199408230022', '810000199408230022', '港澳居民居住证号码校验失败，请检查'],
  [homeCard, 'a123456（3）', 'A1234563', ''],
  [homeCard, 'AB987654 (3)', 'AB9876543', ''],
  [homeCard, 'A123456(4)', 'A1234564', '请输入正确的香港居民身份证 HKID 号码'],
  [homeCard, '5/123456/7', '51234567', ''],
  [homeCard, '31234567', '31234567', '请输入正确的澳门居民身份证 BIR 号码'],
  [homeCard, '号码', '号码', '请输入正确的香港 HKID 或澳门 BIR 号码'],
  [travelPermit, 'h12345678', 'H12345678', ''],
  [travelPermit, 'K12345678', 'K12345678', '请输入正确的通行证号码（H/M 开头，后接 8 位数字）'],
])('reads the number of certificate %i, "%s"', (type, typed, number, mistake) => {
  expect(readCertificate(type, typed)).toEqual({ number, mistake })
})

it('knows a name when it sees one', () => {
  for (const name of ['林一', '买买提·艾力', '阿不都•热合曼', '王䶮', '李㛃', '陈𬭎', 'Lin', '谷'.repeat(20)])
    expect(nameMistake(name)).toBe('')
  // The second name is one character made of two UTF-16 units: the pattern's u flag counts it
  // once, so it is too short.
  for (const name of ['林', '𬭎', '林1', '⺅⺅', 'Lin Yi', '谷'.repeat(21)])
    expect(nameMistake(name)).toBe('请输入正确的姓名格式')
  expect(nameMistake('  ')).toBe('请输入真实姓名')
})
