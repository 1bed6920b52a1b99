/*
 * Runs recordSentence on one base record with some fields replaced, and compares whole sentences.
 */
import { expect, test } from 'vitest'
import { recordSentence } from './recordSentence'

const record = {
  id: 1,
  grouponId: 1,
  operateType: 5,
  operateTime: '2025-04-01 10:00:00',
  operateUserRole: 1,
  operateUserName: '甲',
  userName: '乙',
  goodsName: '徽章',
  typeName: '闪卡盒',
  originLocation: 3,
  currLocation: 1,
}

// An empty time drops the opening, a quantity of 0 the added count; an unnamed operator goes by
// the role, type 12 falls back to the general sentence, and place 0 stays a number.
test.each([
  [{}, '2025-04-01 10:00:00，管理员【甲】将【乙】【徽章】从第3配调整为第1配'],
  [{ operateType: 4, quantity: 0 }, '2025-04-01 10:00:00，管理员【甲】对【闪卡盒】进行了批量加配'],
  [{ operateType: 4, quantity: 3, operateTime: '' }, '管理员【甲】对【闪卡盒】进行了批量加配，增加3配'],
  [{ operateType: 2, operateUserRole: 0, operateUserName: '', operateTime: '' }, '团长【团长】撤排了【乙】【徽章】'],
  [
    { operateType: 6, operateUserRole: 2, operateUserName: '乙', operateTime: '' },
    '团员【乙】使用位次卡将【徽章】从第3配提升至第1配',
  ],
  [{ operateType: 12, operateTime: '' }, '【甲】操作了【徽章】'],
  [
    { operateType: 5, operateTime: '', originLocation: 0, currLocation: undefined, operateUserRole: 5 },
    '成员【甲】将【乙】【徽章】从第0配调整为当前位置',
  ],
])('%o', (part, sentence) => expect(recordSentence({ ...record, ...part })).toBe(sentence))
