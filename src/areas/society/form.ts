import { createCircleGroup, getOneCircleGroup, selectMyCircle, updateCircleGroup } from '@/api/circleGroup'
import { createCorporation, getMyCorporation, getOneCorporation, updateCorporation } from '@/api/corporation'
import type { Place, PlaceForm } from '@/api/place'
import type { ApiResponse } from '@/api/request'
import { storage } from '@/platform/storage'
import type { Id } from '@/utils/sameId'

/** What happened to the form, told to the society's home. */
export interface SavedPlace {
  success: 'created' | 'updated'
  id?: Id | null
  /** It was founded before its name was corrected, and a name can't be changed. */
  keptName?: boolean
}

/** What differs between founding or changing a society and a circle. */
export interface PlaceFormSettings {
  noun: '社团' | '圈子'
  getOne(id: Id): Promise<ApiResponse<Place | null>>
  create(form: PlaceForm): Promise<ApiResponse<{ id: Id } | null>>
  update(form: PlaceForm): Promise<ApiResponse>
  /** All places that the user belongs to. */
  selectMine(): Promise<Place[]>
  /** Fields that only this kind of place has. */
  more?: { joinMethod: number; joinQuestion?: string }
  longestIntroduction?: number
  /** A name that was typed but not confirmed is there again when its sheet opens. */
  keepsTypedName?: boolean
  sameType: string
  /** A value of the code table `PolicyType`. */
  policy: number
  leave?(saved: SavedPlace): void
}

export const societyForm: PlaceFormSettings = {
  noun: '社团',
  getOne: getOneCorporation,
  create: createCorporation,
  update: updateCorporation,
  selectMine: async () => {
    const { data } = await getMyCorporation()
    return data?.id ? [data] : []
  },
  more: { joinMethod: 0, joinQuestion: undefined },
  keepsTypedName: true,
  sameType: '已存在该标签',
  policy: 6,
  leave: (saved) => storage.set('club_create_success', { ...saved, t: Date.now() }),
}

export const circleForm: PlaceFormSettings = {
  noun: '圈子',
  getOne: getOneCircleGroup,
  create: ({ id: _id, ...form }) => createCircleGroup(form),
  update: updateCircleGroup,
  selectMine: async () => (await selectMyCircle({ page: 1, size: 1000 })).data ?? [],
  longestIntroduction: 100,
  sameType: '该标签已存在',
  policy: 5,
}
