import { computed, nextTick, reactive, ref, shallowReactive, toRaw, watch } from 'vue'
import type { Goods } from '@/api/goods'
import type { ApiResponse } from '@/api/request'
import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { useUnsavedConfirm } from '@/hooks/useUnsavedConfirm'
import { leaveField } from '@/platform/keyboard'
import { toast, toastInTurn } from '@/platform/messages'
import { goBack, onPageShow, openPage, usePage, type PagePath, type PageQuery } from '@/platform/page'
import { shelf } from '@/utils/codes'
import { inTurnFor } from '@/utils/inTurnFor'
import type { Id } from '@/utils/sameId'
import { createSaver } from './createSaver'
import { hasSpecifications, lacksPrice, noPrice, priceText } from './figures'
import { tellStock } from './stock'

interface GoodsEditorSettings<Row extends Goods> {
  read: (id: Id) => Promise<ApiResponse<Row>>
  update: (goods: Row) => Promise<ApiResponse>
  putOnSale: (id: Id) => Promise<unknown>
  /** Said once it is on sale. */
  soldText?: string
  /** What must hold before it is saved, in words; empty when all is well. */
  mistake: (goods: Row, isToSell: boolean) => string
  /** Puts right, in the form, what needs no words. */
  settle?: (goods: Row) => void
  /** The server has something new, by these fields of the goods; the list that opened the editor wants to know. */
  saved: (fields: (keyof Row)[]) => void
  /** The goods has been read again, after a page that may have given it specifications. */
  returned?: () => void
}

/** Lists within a goods have calls of their own. */
const isSame = (a: unknown, b: unknown) => Array.isArray(a) || String(a ?? '') === String(b ?? '')

/** Shown no more once there are specifications, whatever was typed there before. */
const ownToSpecifications = ['price', 'residue', 'weight']

/** One goods in full. It is sent when its seller says so, and then only what they have changed. */
export function useGoodsEditor<Row extends Goods>(id: Id, settings: GoodsEditorSettings<Row>) {
  const { isOnTop } = usePage()
  const form = ref<Row>()
  /** As the server has it, whatever has been typed since. */
  let loaded: Row
  /** What the form or the server puts right by itself: nobody loses it. */
  const settled: Partial<Row> = {}

  const { state, reason, reload } = useRecord(async () => {
    // After a save that was left on its way: the same pieces would be added again.
    const answer = await inTurnFor(`goods ${id}`, () => settings.read(id))
    if (!form.value) {
      loaded = reactive({ ...answer.data, price: priceText(answer.data.price) }) as Row
      form.value = reactive({ ...loaded }) as Row
      void nextTick(() => Object.assign(settled, changes()))
    }
    return answer
  })

  /** What the page of the specifications may have changed. */
  async function readRanges() {
    const { data } = await settings.read(id)
    const { isSpec, minTotal, maxTotal, minPrice, maxPrice, status } = data
    if (loaded.status === shelf.onSale && status !== shelf.onSale) toastInTurn('已下架，请重新上架')
    for (const record of [loaded, form.value!])
      Object.assign(record, { isSpec, minTotal, maxTotal, minPrice, maxPrice, status })
    settings.saved([])
    settings.returned?.()
  }
  onPageShow(({ returning }) => {
    if (returning && form.value) void readRanges().catch(() => undefined)
  })

  const isSpecified = computed(() => Boolean(form.value && hasSpecifications(form.value)))
  // Each specification is sold by itself: the limits of the goods end with the first one.
  watch(isSpecified, (now) => {
    if (!now) return
    const noLimits = { initialQuantity: '', limitQuantity: '' }
    Object.assign(form.value!, noLimits)
    Object.assign(settled, noLimits, { gift: form.value!.gift })
  })

  /** The server may have them as typed or as loaded: typed back, they are changes again. */
  const unsure = shallowReactive(new Set<keyof Row>())
  const isChanged = (field: keyof Row) => unsure.has(field) || !isSame(form.value![field], loaded[field])

  const isTyped = (field: string, value: unknown) =>
    !(isSpecified.value && ownToSpecifications.includes(field)) &&
    isChanged(field as keyof Row) &&
    !(field in settled && isSame(value, settled[field as keyof Row]))
  const { send, sending } = createSaver<Row>({
    read: async (id) => (await settings.read(id)).data,
    save: settings.update,
  })
  useUnsavedConfirm(() => Object.entries(form.value ?? {}).some(([field, value]) => isTyped(field, value)), sending)

  const { busy, run } = useBusy()

  const openSpecifications = (page: PagePath, query: PageQuery = {}) =>
    run(async () => {
      // Unticked here, it is a gift to the server until it has a specification.
      if (loaded.gift) {
        unsure.add('gift')
        settled.gift = loaded.gift
      }
      // A field left by going back is saved only after this page has looked.
      const events = { update: () => void readRanges().catch(() => undefined) }
      await openPage(page, { masterId: id, ...query }, { events })
    })

  function changes(): Partial<Row> {
    const fields = Object.keys(toRaw(form.value!)) as (keyof Row)[]
    return Object.fromEntries(fields.filter(isChanged).map((field) => [field, form.value![field]])) as Partial<Row>
  }

  /** What is under way is the way to the shelf, not a save alone. */
  const isSelling = ref(false)

  /** Saves, does what else was asked, and leaves: once, however often it is tapped. */
  const submit = (done: string, more?: () => Promise<unknown>, moreFailed = '') =>
    run(async () => {
      isSelling.value = Boolean(more)
      leaveField()
      settings.settle?.(form.value!)
      const isForSale = isSelling.value || form.value!.status === shelf.onSale
      const wrong = settings.mistake(form.value!, isSelling.value) || (isForSale && lacksPrice(form.value!) && noPrice)
      if (wrong) return toast(wrong)
      const fields = changes()
      const pieces = Number(form.value!.residue ?? 0) - Number(loaded.residue ?? 0)
      const names = Object.keys(fields) as (keyof Row)[]
      let saved: Row | undefined
      try {
        if (names.length) saved = await send(id, { fields, pieces })
      } catch (error) {
        if (sending.isUnsure()) for (const name of names) unsure.add(name)
        return toastTimeout(error)
      }
      unsure.clear()
      Object.assign(loaded, fields)
      settings.saved(names)
      try {
        await more?.()
      } catch (error) {
        return toastTimeout(error, moreFailed)
      }
      toast(done)
      if (saved) tellStock(fields.residue, saved)
      if (more) settings.saved([])
      if (isOnTop()) await goBack()
    })

  const pictures = computed({
    get: () => (form.value?.filePath ? [form.value.filePath] : []),
    set: ([address = '']) => void (form.value!.filePath = address),
  })

  return {
    form,
    stored: <Field extends keyof Row>(field: Field) => loaded[field],
    pictures,
    state,
    reason,
    reload,
    busy,
    isSelling,
    isSpecified,
    openSpecifications,
    save: () => submit('保存成功'),
    saveAndSell: () => submit(settings.soldText ?? '上架成功', () => settings.putOnSale(id), '上架失败'),
  }
}
