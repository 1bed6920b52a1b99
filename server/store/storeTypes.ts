import { table } from '../core/table'
import { named } from '../world/named'

const names =
  '徽章吧唧 立牌挂件 贴纸胶带 明信片 画集合志 毛绒玩偶 手办模型 痛包材料 手作饰品 服装配饰 文具手帐 生活杂货'

/** What a store says that it sells; each has one. */
export const storeTypes = table<{ id: number; name: string }>(
  'storeTypes',
  () => names.split(' ').map((name) => ({ name })),
  { always: true },
)

export const storeTypeNamed = named(storeTypes, ({ name }) => name)
