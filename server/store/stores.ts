import type { PersonalStoreSettings } from '../../src/api/personalStore'
import { storeState } from '../../src/utils/codes'
import { chatGroupNamed } from '../chat/chats'
import { postageTemplates, templatesOf } from '../commerce/freight'
import { table, type Db } from '../core/table'
import { detailOf, listingOf, online, type Listing } from '../world/listings'
import { named } from '../world/named'
import { sampleStores } from './sampleStores'
import { storeDrafts } from './sampleDrafts'
import { storeTypeNamed } from './storeTypes'

export interface StoreRow extends PersonalStoreSettings, Listing {
  id: number
  /** A value of `storeState`. */
  status: number
  /** 1 when the platform has closed it, whatever its owner's state says. */
  systemDisable: number
  shopChatGroupId?: number
}

const usual = { ...online, notice: '', shopChatGroupType: 0, status: storeState.open, systemDisable: 0 }

export const stores = table<StoreRow>('stores', ({ db }) =>
  [...sampleStores, ...storeDrafts].map(({ owner, pictures, tags, sells, about, chat, ...settings }) => {
    const listing = listingOf(db, { owner, pictures, tags })
    return {
      ...usual,
      ...settings,
      ...listing,
      typeId: sells ? storeTypeNamed(db, sells).id : undefined,
      postageTemplate: settings.status === storeState.draft ? undefined : templatesOf(db, listing.ownerId)[0]?.id,
      detail: about ? detailOf(about, listing.files.slice(1)) : '',
      ...(chat && { shopChatGroupType: 1, shopChatGroupId: chatGroupNamed(db, chat).id }),
    }
  }),
)

/** What its owner has not chosen yet is as most have it; who collects the money must be chosen. */
export const newStore = (ownerId: number, row: Partial<StoreRow>): Omit<StoreRow, 'id'> => ({
  ...usual,
  paymentType: undefined,
  name: '',
  detail: '',
  files: [],
  tagIds: [],
  ...structuredClone(row),
  ownerId,
  status: storeState.draft,
  systemDisable: 0,
  shopChatGroupId: undefined,
})

export const storeNamed = named(stores, ({ name }) => name)

/** By which its freight is counted. */
export const templateOf = (db: Db, { postageTemplate }: StoreRow) => db(postageTemplates).find(postageTemplate)
