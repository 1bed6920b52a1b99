import { updatePersonalStore, type PersonalStoreForm } from '@/api/personalStore'
import type { ListingEditSettings } from '@/commerce/listings/useListingEdit'
import { introductionMistake, introductionOf, readStoreForm, withIds, type StoreIntroduction } from './storeForm'

type EditForm = StoreIntroduction & Pick<PersonalStoreForm, 'postageTemplate' | 'shopChatGroupType' | 'paymentType'>

/** A store that has been published. */
export const editFormSettings: ListingEditSettings<EditForm> = {
  read: readStoreForm,
  pick: (record) => ({
    ...introductionOf(record),
    postageTemplate: record.postageTemplate,
    // Settled since the store was published, and only shown.
    shopChatGroupType: record.shopChatGroupType,
    paymentType: record.paymentType,
  }),
  update: (record) => updatePersonalStore(withIds(record)),
  mistake: (form) =>
    (form.name ? introductionMistake(form) : '请填写店铺名称') || (form.postageTemplate ? '' : '请选择运费模板'),
  saved: '保存成功',
}
