/*
 * Reads, lists, creates, changes and hands over circles. Create and update send the same
 * `PlaceForm`, but only create is typed to answer with an id, or null.
 */
import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'
import type { Place, PlaceForm } from './place'

/** A circle. */
export interface CircleGroup extends Place {
  /** 0 until it was first approved. */
  valid: number
}

/**
 * `Partial` makes the paging fields optional here, while `checkStatus` is required and its literal
 * type lets no value but 2 compile.
 */
interface CircleGroupQuery extends Partial<PageQuery> {
  pageSize?: number
  keyword?: string
  tagIds?: Id[]
  checkStatus: 2
}

export const selectMyCircle = (query: PageQuery) => post<CircleGroup[]>('circleGroup/myCircle', query)
export const getOneCircleGroup = (id: Id) => get<CircleGroup>('circleGroup/getOne', undefined, [id])
export const selectCircleGroup = (query: CircleGroupQuery) => post<CircleGroup[]>('circleGroup/select', query)
export const createCircleGroup = (form: PlaceForm) => post<{ id: Id } | null>('circleGroup/create', form)
export const updateCircleGroup = (form: PlaceForm) => post('circleGroup/update', form)
/** Hands a circle over to one of its members. */
export const changeCircleGroup = (handover: { id: Id; createUserId: Id }) => post('circleGroup/changeCircle', handover)
