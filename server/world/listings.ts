import type { Payee } from '../../src/api/payee'
import { collection } from '../../src/utils/codes'
import type { Db } from '../core/table'
import { personNamed } from './people'
import { pictureAddress } from './pictures'
import { tagNamed } from './tags'

// Group-buys, stalls and stores introduce themselves alike.

/** How the samples write it; names, pictures and tags in one text each, with blanks between them. */
export interface SampleListing {
  owner: string
  /** "goods-02 post-04", the cover first. */
  pictures?: string
  tags?: string
}

/** What the tables keep of it. */
export interface Listing {
  ownerId: number
  /** Addresses, the cover first. */
  files: string[]
  tagIds: number[]
}

const words = (text = '') => text.split(' ').filter(Boolean)
const filePath = (name: string) => pictureAddress(`${name}.webp`)

export const listingOf = (db: Db, { owner, pictures, tags }: SampleListing): Listing => ({
  ownerId: personNamed(db, owner).id,
  files: words(pictures).map(filePath),
  tagIds: words(tags).map((name) => tagNamed(db, name).id),
})

/** A description as the editor writes it: the words, then the pictures below each other. */
export const detailOf = (about: string, files: string[]) =>
  `<p>${about}</p>${files.map((address) => `<p><img src="${address}" alt="图像" width="100%"></p>`).join('')}`

export const online: Payee = { paymentType: collection.platform }
export const ownCode: Payee = { paymentType: collection.ownCodes, payTypeOne: filePath('code-01') }
export const ownCodes: Payee = { ...ownCode, payTypeTwo: filePath('code-02') }
