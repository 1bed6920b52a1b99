import type { Shelf } from '../commerce/sampleShelves'

/** What the town's stores sell, by their names. */
export const shelves: Record<string, Shelf[]> = {
  晴天文具铺: [{ goods: ['蘸水笔 28.00 30 14', '试色本 15.00 50 20', '天蓝墨水 36.00 18 38'] }],
}
