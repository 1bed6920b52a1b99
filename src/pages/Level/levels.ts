/*
 * Turns level rules from the server into what a level page shows. useRules yields them sorted by
 * level, and memberRules relies on that order, because it reads the upper bound of a level from
 * the rule after it. Amounts pass through levelNumber on the way to text. The two first rules are
 * constants in the shape of a single level.
 */
import { computed } from 'vue'
import { selectGrouponUserLevelConfig, type GrouponUserLevelConfig } from '@/api/grouponUserLevelConfig'
import type { IconName } from '@/components/AppIcon/icons'
import { useRetriedRecord } from '@/composables/useRetriedRecord'

export interface MemberRule {
  level: number
  condition: string
}

/** "1,234.5"; what is no number stands as it came. */
export function levelNumber(value: unknown): string {
  // Null, undefined and an empty string become NaN here and end as "0" below, while a text such as
  // "abc" is returned unchanged.
  const number = value === null || value === '' ? Number.NaN : Number(value)
  return Number.isFinite(number) ? number.toLocaleString('en-US') : String(value || 0)
}

/** The level that an address asks for. */
export const levelOf = (text: string | undefined) => (/^[1-9]\d*$/.test(text ?? '') ? Number(text) : 1)

/** The rules by level; none until they are known. */
export function useRules(userRole: 0 | 1) {
  const { data } = useRetriedRecord(() => selectGrouponUserLevelConfig({ userRole }))
  // Sorting works in place, so a copy is sorted and the record's own array keeps its order. Number
  // puts level "10" after "9", which comparing texts would not.
  return computed(() => [...(data.value ?? [])].sort((a, b) => Number(a.userLevel) - Number(b.userLevel)))
}

export const firstMemberRule: MemberRule = { level: 1, condition: '0元 ≤ 金额 < 99999元' }

/** Each level ends where the next begins. */
export const memberRules = (rules: readonly GrouponUserLevelConfig[]): MemberRule[] =>
  rules.map(({ userLevel, levelCondition }, index) => {
    const from = levelNumber(levelCondition)
    // Undefined for the last rule, which therefore has no upper bound: conditions 0 and 1000 give
    // "0元 ≤ 金额 < 1,000元" and "金额 ≥ 1,000元".
    const next = rules[index + 1]
    const condition = next ? `${from}元 ≤ 金额 < ${levelNumber(next.levelCondition)}元` : `金额 ≥ ${from}元`
    return { level: Number(userLevel), condition }
  })

export const firstLeaderRule: GrouponUserLevelConfig = {
  userLevel: 1,
  levelCondition: 0,
  quantityLimit: 1,
  goodsQuantityLimit: 1,
  typeQuantityLimit: 1,
  adminQuantityLimit: 0,
}

export const leaderBenefits = (rule: GrouponUserLevelConfig): { icon: IconName; label: string; value: string }[] => [
  { icon: 'shield', label: '权限', value: `LV${rule.userLevel}` },
  { icon: 'group', label: '同时进行中的拼团上限', value: `0~${rule.quantityLimit ?? 0}个` },
  { icon: 'box', label: '单个拼团商品数量上限', value: `${rule.goodsQuantityLimit ?? 0}个` },
  { icon: 'list', label: '默认分类', value: '1个' },
  { icon: 'grid', label: '单团可新建分类上限', value: `${rule.typeQuantityLimit ?? 0}个` },
  { icon: 'download', label: '批量导入商品', value: '支持' },
  { icon: 'copy', label: '复制历史商品', value: '支持' },
  { icon: 'chart', label: '数据看板', value: '支持' },
]
