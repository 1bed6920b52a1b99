import { computed, ref } from 'vue'
import {
  addPostageTemplate,
  getOnePostageTemplate,
  updatePostageTemplate,
  type PostageEntry,
} from '@/api/postageTemplate'
import type { Region } from '@/api/region'
import type { ApiResponse } from '@/api/request'
import { useBackSoon } from '@/composables/useBackSoon'
import { useRecord } from '@/composables/useRecord'
import { useSubmit } from '@/composables/useSubmit'
import { confirmDialog, toast } from '@/platform/messages'
import { postageEntry, postageRule } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { freeProvinceCount } from './provinces'

/** A new entry has no id to tell it by when another is taken out above it. */
interface Group {
  key: number
  entry: PostageEntry
}

let lastKey = 0
const groupOf = (entry: PostageEntry): Group => ({ key: ++lastKey, entry })
const newGroup = () => groupOf({ type: postageEntry.charge, areaList: [], postage: '' })

const isEmpty = ({ entry: { postage } }: Group) => postage === undefined || postage === null || postage === ''

/** Charged nowhere, although somebody has typed an amount. */
const isIdle = ({ entry: { postage, areaList } }: Group) => Number(postage) > 0 && !areaList.length

/** A template as its owner writes it. The one to change must be there first, or saving would wipe out its rules. */
export function useTemplateForm(id: Id | undefined, givenName = '') {
  const name = ref(givenName)
  const rule = ref(String(postageRule.parcel))
  const groups = ref<Group[]>([newGroup()])
  const barred = ref<Region[]>([])

  const { state, reason, reload } = useRecord(async () => {
    if (!id) return { data: true } as ApiResponse<boolean>
    const { data } = await getOnePostageTemplate(id)
    const entries = data.postageTemplateListDto ?? []
    const ofType = (wanted: number) => entries.filter(({ type }) => type === wanted)
    rule.value = String(data.rule)
    groups.value = ofType(postageEntry.charge).map((entry) => groupOf({ ...entry, areaList: entry.areaList ?? [] }))
    barred.value = ofType(postageEntry.barred)[0]?.areaList ?? []
    return { data: true } as ApiResponse<boolean>
  })

  const backSoon = useBackSoon()
  const { busy, submit } = useSubmit(
    async () => {
      if (groups.value.some(isIdle) && !(await confirmDialog('未选省市，不收运费，确定保存吗？'))) return
      const template = {
        rule: rule.value,
        name: name.value,
        postageTemplateListParams: [
          ...groups.value.map(({ entry }) => entry),
          { type: postageEntry.barred, areaList: barred.value },
        ],
      }
      if (id) await updatePostageTemplate({ id, ...template })
      else await addPostageTemplate(template)
      toast(id ? '更新成功' : '添加成功')
      await backSoon()
    },
    () => (groups.value.some(isEmpty) ? '请填写所有运费' : ''),
  )

  return {
    name,
    rule,
    groups,
    barred,
    state,
    reason,
    reload,
    busy,
    submit,
    addGroup: () => groups.value.push(newGroup()),
    removeGroup: (group: Group) => void (groups.value = groups.value.filter((one) => one !== group)),
    freeCount: computed(() => freeProvinceCount([...groups.value.map(({ entry }) => entry.areaList), barred.value])),
  }
}
