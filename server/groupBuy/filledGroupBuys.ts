import type { FilledShop } from '../commerce/sampleShelves'
import { sampleGroupBuys } from './groupBuys'
import { shelves } from './shelves'

/** Whatever has become of them since, the town's first group-buys sell what their titles promised. */
export const filledGroupBuys: FilledShop[] = sampleGroupBuys.map(({ title, type }, index) => ({
  shopId: index + 1,
  shelves: shelves[title] ?? (type ? [] : [{ goods: [] }]),
}))
