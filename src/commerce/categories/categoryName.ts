import type { GoodsCategory } from '@/api/goods'

export const longestCategoryName = 10

/** What is wrong with the trimmed name of a new or renamed category; nothing when it will do. */
export function categoryNameMistake(name: string, categories: readonly GoodsCategory[]) {
  if (!name) return '分类名称不能为空'
  if (name.length > longestCategoryName) return `分类名称不能超过${longestCategoryName}个字`
  return categories.some((category) => category.name === name) ? '分类名称已存在' : ''
}
