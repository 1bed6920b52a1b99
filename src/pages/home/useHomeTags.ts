import { computed, shallowRef } from 'vue'
import { selectTag, type Tag } from '@/api/tag'
import { getUserTag, setUserTag } from '@/api/userHome'
import { createQueue } from '@/platform/createQueue'
import { toast } from '@/platform/messages'
import { useUserStore } from '@/stores/user'
import { sameId, type Id } from '@/utils/sameId'

/** A tab of the home feed: a content tag, or the fixed first one without an id. */
export interface HomeTag {
  id: Id | null
  name: string
}

const recommended: HomeTag = { id: null, name: '推荐' }
const mostTabs = 15

const only = ({ id, name }: HomeTag): HomeTag => ({ name, id })

/** The tags a user keeps as tabs. They live on the server, and nothing overwrites them that has not read them. */
export function useHomeTags() {
  const tabs = shallowRef<HomeTag[]>([recommended])
  const allTags = shallowRef<Tag[]>([])
  const hotTags = computed(() => allTags.value.slice(0, 5))
  let savedTagsKnown = false

  const has = (id: Id | null) => tabs.value.some((tab) => sameId(tab.id, id))
  function append(added: HomeTag[]) {
    for (const tag of added) {
      if (tag.id && !has(tag.id) && tabs.value.length < mostTabs) tabs.value = [...tabs.value, only(tag)]
    }
  }

  let loading: Promise<void> | undefined
  /** Each call tries again until the tags have come through once. */
  const load = () =>
    (loading ??= fillRow().then((isDone) => {
      if (!isDone) loading = undefined
    }))

  async function fillRow() {
    try {
      allTags.value = (await selectTag({ page: 1, size: 12, isDefault: 1 })).data ?? []
    } catch (error) {
      console.warn('[TbaList] 标签列表请求失败', error)
      return false
    }
    if (!useUserStore().userInfo) {
      append(hotTags.value)
      return true
    }
    if ((await readSavedTags()) && tabs.value.length === 1) {
      append(hotTags.value)
      await save()
    }
    return savedTagsKnown
  }

  /** True when what was saved, if anything, stands in the row now. */
  async function readSavedTags() {
    try {
      const { data } = await getUserTag()
      savedTagsKnown = true
      append(parseSavedTags(data))
      return true
    } catch (error) {
      console.warn('The saved tags could not be read', error)
      return false
    }
  }

  /** One after the other: on a bad network an older row could arrive last. */
  const inTurn = createQueue()
  const save = () => inTurn(() => setUserTag(JSON.stringify(tabs.value.map(only))).catch(() => undefined))

  /** Before the first change: one failed reading must not end in saving a row that lacks the user's tags. */
  async function maySave() {
    if (!savedTagsKnown) await load()
    return savedTagsKnown || !useUserStore().userInfo
  }

  async function add(tag: Tag) {
    const savable = await maySave()
    if (has(tag.id)) return toast('标签已存在')
    if (tabs.value.length >= mostTabs) return toast('最多只能添加15个标签')
    append([tag])
    if (savable) await save()
  }

  async function remove(id: Id) {
    const savable = await maySave()
    tabs.value = tabs.value.filter((tab) => !sameId(tab.id, id))
    if (savable) await save()
  }

  return { tabs, allTags, hotTags, load, add, remove, has }
}

/** A text of a record whose `tag` is again a text. Throws when it holds no list. */
function parseSavedTags(data: string | null): HomeTag[] {
  if (!data) return []
  const tags: unknown = JSON.parse((JSON.parse(data) as { tag: string }).tag)
  if (!Array.isArray(tags)) throw new Error('no list')
  return tags
}
