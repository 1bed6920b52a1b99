import { reactive, ref } from 'vue'
import type { Place, PlaceForm } from '@/api/place'
import { reasonText, toastTimeout } from '@/api/reasonText'
import type { Tag } from '@/api/tag'
import { useSubmit } from '@/composables/useSubmit'
import { createSending } from '@/hooks/createSending'
import { useUnsavedConfirm } from '@/hooks/useUnsavedConfirm'
import { createOnce } from '@/utils/createOnce'
import { nameInAddress } from '@/utils/fileAddress'
import { inTurnFor } from '@/utils/inTurnFor'
import { keptText } from '@/utils/keptText'
import type { Id } from '@/utils/sameId'
import type { PlaceFormSettings, SavedPlace } from './form'

export const joinByAnswer = 1

/** What founds a society or a circle, or changes the one with that id. */
export function usePlaceForm(settings: PlaceFormSettings, id?: Id) {
  const { noun } = settings
  const place = `${noun} ${id}`
  const form = reactive<PlaceForm & Partial<NonNullable<PlaceFormSettings['more']>>>({
    id: id || null,
    profileImageUrl: '',
    backgroundImageUrl: '',
    name: '',
    introduce: '',
    tagIds: [],
    ...settings.more,
  })
  const types = ref<Tag[]>([])
  const agreed = ref<number | null>(0)

  const state = ref<'loading' | 'ready' | 'failed'>('ready')
  const reason = ref('')

  const written = () => ({ ...form, tagIds: types.value.map((tag) => tag.id) })
  /** Of a place that there is already: what the server has. */
  const stored = ref('')
  const sending = createSending()
  /** A new one is asked about only while it is being founded. */
  const hasChanged = () => (stored.value ? stored.value !== JSON.stringify(written()) : busy.value)
  useUnsavedConfirm(() => hasChanged() || sending.isUnsure(), sending)

  /** Nothing can be typed before the record is here, so its arrival replaces nothing. */
  async function load() {
    if (!id) return
    state.value = 'loading'
    try {
      const { data } = await inTurnFor(place, () => settings.getOne(id))
      if (!data) throw `${noun}不存在`
      const known = Object.entries(data).filter(([field]) => field in form)
      Object.assign(form, Object.fromEntries(known))
      types.value = data.tags ?? []
      stored.value = JSON.stringify(written())
      state.value = 'ready'
    } catch (error) {
      reason.value = reasonText(error)
      state.value = 'failed'
    }
  }
  void load()

  /** The first thing that is missing, in words. */
  function mistake() {
    const needed: [given: unknown, otherwise: string][] = [
      [form.profileImageUrl, `请上传${noun}头像`],
      [form.name, `请输入${noun}名称`],
      [form.backgroundImageUrl, `请上传${noun}背景图`],
      [form.introduce, `请输入${noun}简介`],
      [types.value.length, `请选择至少一个${noun}类型`],
      [form.joinMethod !== joinByAnswer || form.joinQuestion, '请输入加入问题'],
      [agreed.value, `请同意创建${noun}须知`],
    ]
    return needed.find(([given]) => !given)?.[1] ?? ''
  }

  const newPlace = createOnce<PlaceForm, Place>('place', async ({ sent }) => {
    const picture = nameInAddress(sent.profileImageUrl)
    const mine = await settings.selectMine()
    return mine.filter(
      ({ name, profileImageUrl }) => name === keptText(sent.name) && nameInAddress(profileImageUrl) === picture,
    )
  })

  /** What an earlier try has founded isn't founded twice: it takes what changed since, but for its name. */
  async function create(body: PlaceForm): Promise<SavedPlace> {
    const earlier = await newPlace.earlier(body)
    if (!earlier) {
      const { data } = await sending.send(() => newPlace.send(body, settings.create))
      return { success: 'created', id: data?.id }
    }
    const { id, name } = earlier.made
    await sending.send(() => settings.update({ ...body, id }))
    return { success: 'created', id, keptName: name !== keptText(body.name) }
  }

  const saved = ref<SavedPlace>()

  const { busy, submit } = useSubmit(async () => {
    const body = written()
    if (!body.id) {
      saved.value = await sending.run(() => create(body))
      return
    }
    const answer = await sending
      .send(() => inTurnFor(place, () => settings.update(body)))
      .catch((error) => toastTimeout(error, '服务器网络错误，请稍后重试'))
    if (!answer) return
    stored.value = JSON.stringify(body)
    saved.value = { success: 'updated', id: body.id }
  }, mistake)

  return { form, types, agreed, state, reason, load, busy, submit, saved }
}
