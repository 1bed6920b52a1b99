import { getOneBooth, publishBooth, updateBooth, type BoothForm } from '@/api/booth'
import type { Payee } from '@/api/payee'
import { payeeMistake, payeeOf } from '@/commerce/settings/payee'
import { useShopSettings } from '@/commerce/settings/useShopSettings'
import { openPage } from '@/platform/page'
import { stallState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What the settings page decides; everything else of the record belongs to other pages. */
interface StallSettings extends Payee {
  giftType: number
}

/** The last page before a stall is published. */
export const useStallSettings = (stallId: Id, openingChoice: number, hasAgreed: () => boolean) =>
  useShopSettings<StallSettings & BoothForm>(stallId, {
    pick: (record) => ({ ...payeeOf(record), giftType: record.giftType || 0 }),
    read: async (id) => (await getOneBooth(id)).data,
    isDraft: ({ status }) => status === stallState.draft,
    update: updateBooth,
    publish: ({ openType }) => publishBooth(stallId, openingChoice === stallState.open && !openType ? 1 : 0),
    mistake: (form) => (hasAgreed() ? payeeMistake(form) : '请同意发布摆摊须知'),
    word: '摊位',
    open: () => openPage('/pages/StallOrderdetails/index', { stallId }),
  })
