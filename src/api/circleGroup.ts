import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'

/** A circle. */
export interface CircleGroup {
  id: Id
  name: string
}

export const selectMyCircle = (query: PageQuery) => post<CircleGroup[]>('circleGroup/myCircle', query)
export const getOneCircleGroup = (id: Id) => get<CircleGroup>('circleGroup/getOne', undefined, [id])
export const selectCircleGroup = (query: PageQuery & { tagIds?: Id[]; keyword?: string; checkStatus: 2 }) =>
  post<CircleGroup[]>('circleGroup/select', query)
