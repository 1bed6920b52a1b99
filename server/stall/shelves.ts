import type { Shelf } from '../commerce/sampleShelves'

/** What the town's stalls sell, by their titles. */
export const shelves: Record<string, Shelf[]> = {
  汽水画片站: [{ goods: ['现场头像一张 25.00 12 37', '汽水画片 0.10 80 21', '夏日明信片 0.20 60 31'] }],
  机械猫零件柜: [{ goods: ['万向支架 16.00 20 30', '一袋螺丝 3.00 90 39', '机油味书签 5.00 40 27'] }],
}
