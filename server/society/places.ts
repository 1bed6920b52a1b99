import { placeReview } from '../../src/utils/codes'
import type { Db } from '../core'
import { pictureAddress } from '../world/pictures'
import { tagNamed } from '../world/tags'

/** A society or a circle. */
export interface PlaceRow {
  id: number
  name: string
  introduction: string
  picture: string
  background: string
  tagIds: number[]
  /** Societies: 1 asks applicants the question. */
  joinMethod: number
  question: string
  /** A value of `placeReview`. */
  checkStatus: number
  /** 1 once it was approved for the first time. */
  valid: number
  /** When it was handed in for review; the platform takes a while. */
  submitted?: number
}

/** How the town writes its places. */
export interface Founding {
  name: string
  introduction: string
  /** "goods-27" */
  picture: string
  background: string
  tags: string
  /** The owner, after "/" the helpers, after another "/" the rest. */
  people: string
  question?: string
  checkStatus?: number
}

export function foundedPlace(db: Db, founding: Founding) {
  const { name, introduction, picture, background, tags, question = '', checkStatus } = founding
  return {
    name,
    introduction,
    picture: pictureAddress(`${picture}.webp`),
    background: pictureAddress(`${background}.webp`),
    tagIds: tags.split(' ').map((tag) => tagNamed(db, tag).id),
    joinMethod: question ? 1 : 0,
    question,
    checkStatus: checkStatus ?? placeReview.approved,
    valid: checkStatus === undefined ? 1 : 0,
  }
}

const reviewTakes = 10 * 60_000

/** No timer reviews places: whoever reads one lets the clock do it first. */
export function settlePlace<Row extends PlaceRow>(row: Row, now: number): Row {
  if (row.checkStatus === placeReview.waiting && row.submitted && row.submitted + reviewTakes <= now) {
    row.checkStatus = placeReview.approved
  }
  if (row.checkStatus === placeReview.approved) row.valid = 1
  return row
}
