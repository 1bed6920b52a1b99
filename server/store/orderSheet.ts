import type { PersonalStoreOrder } from '../../src/api/personalStoreOrder'
import type { Db } from '../core'
import type { Person } from '../world/people'
import { stateWord } from './orderActions'
import { storeOrderRecord } from './orderRecord'
import type { StoreOrderRow } from './orders'

const goodsText = ({ orderGoods }: PersonalStoreOrder) =>
  orderGoods.map(
    ({ goodsName, specName, quantity }) => `${[goodsName, specName].filter(Boolean).join(' ')} x${quantity}`,
  )

/** The columns of a store's workbook: whoever packs parcels reads it from left to right. */
const columns: Record<string, (order: PersonalStoreOrder) => string | number> = {
  订单编号: ({ orderNo }) => orderNo,
  订单状态: ({ status }) => stateWord(status),
  买家: ({ userName }) => userName,
  商品: (order) => goodsText(order).join('\n'),
  数量: ({ quantity }) => quantity,
  商品总价: ({ goodsAmount }) => goodsAmount,
  运费: ({ postageAmount }) => postageAmount ?? 0,
  优惠: ({ couponAmount }) => couponAmount ?? 0,
  合计: ({ totalAmount }) => totalAmount,
  收货人: ({ receivePerson = '' }) => receivePerson,
  手机号: ({ receivePhone = '' }) => receivePhone,
  收货地址: ({ receiveAddress = '', receiveAddressDetail = '' }) => `${receiveAddress} ${receiveAddressDetail}`,
  快递公司: ({ logisticsCompanyName }) => logisticsCompanyName ?? '',
  快递单号: ({ logisticsNo }) => logisticsNo ?? '',
  备注: ({ remark = '' }) => remark,
  标记: ({ markContent }) =>
    (JSON.parse(markContent || '[]') as { content: string }[]).map(({ content }) => content).join('、'),
  下单时间: ({ createTime }) => createTime,
}

export const orderSheet = (db: Db, orders: StoreOrderRow[], reader: Person) => [
  Object.keys(columns),
  ...orders
    .map((order) => storeOrderRecord(db, order, reader))
    .map((record) => Object.values(columns).map((read) => read(record))),
]
