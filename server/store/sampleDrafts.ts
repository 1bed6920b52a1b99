import { storeState } from '../../src/utils/codes'
import type { SampleStore } from './sampleStores'

/** What 林小满 began on sleepless nights: name and picture. */
const begun: [name: string, pictures?: string][] = [
  ['冬天再开的明信片店', 'goods-37'],
  ['小满的谷子铺（复制）', 'goods-17'],
  ['拆盒余量，均价出', 'goods-39'],
  ['手帐胶带分装', 'goods-22'],
  ['上海同好代卖柜', 'post-58'],
  ['给小鹿的生日小铺', 'post-34'],
  ['旧票根和旧邮票', 'post-24'],
  ['贴纸清仓第二场', 'goods-34'],
  ['收纳册配件', 'goods-36'],
  ['漫展当天自提', 'post-09'],
  [''],
]

export const storeDrafts: SampleStore[] = begun.map(([name, pictures]) => ({
  owner: '林小满',
  name,
  pictures,
  status: storeState.draft,
  paymentType: undefined,
}))
