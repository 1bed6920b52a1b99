import type { WalletInfo } from '@/api/walletInfo'
import { openPage } from '@/platform/page'
import { useGroupStore, useStallStore } from '@/stores/modes'
import { moneySource, walletFlow } from '@/utils/codes'

/** Opens the record that a row of the statement stems from, as its seller or its buyer sees it. */
export function openOrigin(row: WalletInfo) {
  if (row.type === walletFlow.withdrawal) return openPage('/pages/Wallet/BillDetail', { data: row })
  const isSeller = row.type === walletFlow.income
  const id = row.originId
  const userRole = isSeller ? 0 : 2
  switch (row.originType) {
    case moneySource.dispatch:
      useGroupStore().setIsPersonal(isSeller ? 1 : 0)
      return openPage(isSeller ? '/pages/sirdarHoarding/StockpileDetails' : '/pages/MyHoarding/StockpileDetails', {
        id,
      })
    case moneySource.stallOrder:
      useStallStore().setIsPersonal(isSeller ? 1 : 0)
      return openPage('/pages/StallOrderDetail/index', { id, userRole, auths: '' })
    case moneySource.storeOrder:
      return openPage('/pages/StoreOrders/index', { id, userRole, auths: isSeller })
  }
}

const shops: unknown[] = [moneySource.dispatch, moneySource.stallOrder, moneySource.storeOrder]

/** Goods, freight and fees have no page of their own. */
export const hasOrigin = ({ type, originType }: WalletInfo) =>
  type === walletFlow.withdrawal || shops.includes(originType)
