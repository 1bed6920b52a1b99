import type { LogisticsInfo } from '../../src/api/grouponDeliveryOrder'
import type { CarrierMatch } from '../../src/api/logistics'
import { rewardClaims } from '../account/checkInRewards'
import { carriersOf } from '../commerce/carriers'
import { ok, route, signedIn, text, type Db } from '../core'
import { dispatches } from '../groupBuy/dispatches'
import { trackingRecord } from '../groupBuy/dispatchRecord'
import { trackingOf } from '../store/orderRecord'
import { storeOrders } from '../store/orders'

const readNumber = (value: unknown) => text(value, { name: '快递单号', most: 50 })

route('logistics/getAllCompanies/:number', signedIn, ({ params }) =>
  ok<CarrierMatch[]>(
    carriersOf(readNumber(params.number)).map(({ companyName: name, companyCode: comCode }) => ({ name, comCode })),
  ),
)

/** Whatever the town sends: the same number tells of the same parcel. */
function parcelWith(db: Db, number: string): LogisticsInfo[] {
  const dispatch = db(dispatches).filter(({ logisticsNo }) => logisticsNo === number)[0]
  if (dispatch) return trackingRecord(dispatch)
  const order = db(storeOrders).filter(({ logisticsNo }) => logisticsNo === number)[0]
  if (order) return trackingOf(order)
  return db(rewardClaims).filter(({ parcel }) => parcel?.logisticsNo === number)[0]?.parcel?.logisticsInfoDto ?? []
}

route('logistics/selectLogisticsInfo', signedIn, ({ db, body }) =>
  ok<LogisticsInfo[]>(parcelWith(db, readNumber(body.logisticsNo))),
)
