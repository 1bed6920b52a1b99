import {
  publishPersonalStore,
  saveDraftPersonalStore,
  selectPersonalStoreById,
  updatePersonalStore,
  type PersonalStoreForm,
} from '@/api/personalStore'
import type { Payee } from '@/api/payee'
import { payeeMistake, payeeOf } from '@/commerce/settings/payee'
import { useShopSettings } from '@/commerce/settings/useShopSettings'
import { useBackSoon } from '@/composables/useBackSoon'
import { relaunch } from '@/platform/page'
import { storeState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What the settings page decides; everything else of the record belongs to other pages. */
interface StoreSettings extends Payee {
  shopChatGroupType: number
  postageTemplate?: Id | null
}

/** Pages of the way to a store: where it began, the form, the goods, the settings. */
const creationPages = 4

/** The last page before a store is published. */
export function useStoreSettings(shopId: Id, hasAgreed: () => boolean) {
  const backSoon = useBackSoon()
  return useShopSettings<StoreSettings & PersonalStoreForm>(shopId, {
    pick: (record) => ({
      ...payeeOf(record),
      shopChatGroupType: record.shopChatGroupType || 0,
      postageTemplate: record.postageTemplate,
    }),
    read: async (id) => (await selectPersonalStoreById(id)).data,
    isDraft: ({ status }) => status === storeState.draft,
    keep: saveDraftPersonalStore,
    update: updatePersonalStore,
    publish: () => publishPersonalStore(shopId),
    mistake(form) {
      if (!hasAgreed()) return '请先阅读并同意《店铺创建须知》'
      return payeeMistake(form) || (form.postageTemplate ? '' : '请选择邮费模板')
    },
    word: '店铺',
    open: () => relaunch('/pages/StoreOrderdetails/index', { shopId }),
    leave: () => backSoon(1500, creationPages),
  })
}
