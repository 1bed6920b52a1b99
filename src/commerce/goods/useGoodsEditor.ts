import { computed, reactive, ref, toRaw, watch } from 'vue'
import type { Goods } from '@/api/goods'
import type { ApiResponse } from '@/api/request'
import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { goBack, onPageShow, openPage, usePage, type PagePath, type PageQuery } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { hasSpecifications, priceText } from './figures'
import { stockArrived } from './stockArrived'

export interface GoodsEditorSettings<Row extends Goods> {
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

/** One goods in full. It is sent when its seller says so, and then only what they have changed. */
export function useGoodsEditor<Row extends Goods>(id: Id, settings: GoodsEditorSettings<Row>) {
  const { isOnTop } = usePage()
  const form = ref<Row>()
  let loaded: Row

  const { state, reason, reload } = useRecord(async () => {
    const answer = await settings.read(id)
    if (!form.value) {
      loaded = { ...answer.data, price: priceText(answer.data.price) }
      form.value = reactive({ ...loaded }) as Row
    }
    return answer
  })

  /** What the page of the specifications may have changed. */
  async function readRanges() {
    const { data } = await settings.read(id)
    const { isSpec, minTotal, maxTotal, minPrice, maxPrice } = data
    for (const record of [loaded, form.value!])
      Object.assign(record, { isSpec, minTotal, maxTotal, minPrice, maxPrice })
    settings.saved([])
    settings.returned?.()
  }
  onPageShow(({ returning }) => {
    if (returning && form.value) void readRanges().catch(() => undefined)
  })

  const isSpecified = computed(() => Boolean(form.value && hasSpecifications(form.value)))
  // Each specification is sold by itself: the limits of the goods end with the first one.
  watch(isSpecified, (now) => now && Object.assign(form.value!, { initialQuantity: '', limitQuantity: '' }))

  function openSpecifications(page: PagePath, query: PageQuery = {}) {
    // A field left by going back is saved only after this page has looked.
    const events = { update: () => void readRanges().catch(() => undefined) }
    void openPage(page, { masterId: id, ...query }, { events })
  }

  function changes(): Partial<Row> {
    const fields = Object.keys(toRaw(form.value!)) as (keyof Row)[]
    return Object.fromEntries(
      fields.filter((field) => !isSame(form.value![field], loaded[field])).map((field) => [field, form.value![field]]),
    ) as Partial<Row>
  }

  const { busy, run } = useBusy()
  /** The last save that got no good answer. */
  let unanswered: { before: Row; sent: Partial<Row> } | undefined

  /**
   * Lays changes over the record as the server has it by now, and sends it whole: pieces may have been sold, and others
   * may have edited it, since the page read it.
   */
  async function send(sent: Partial<Row>) {
    if (!Object.keys(sent).length) return
    const before = (await settings.read(id)).data
    const changed = { ...sent }
    // A stock that arrived after all has been sold from since: sent again, it would bring the sold pieces back.
    for (const field of (unanswered && stockArrived(unanswered.before, before)) ?? []) {
      if (sent[field] !== unanswered!.sent[field]) continue
      delete changed[field]
      loaded[field] = sent[field] as Row[typeof field]
    }
    unanswered = { before, sent }
    await settings.update({ ...before, ...changed })
    unanswered = undefined
  }

  /** Saves, does what else was asked, and leaves: once, however often it is tapped. */
  const submit = (done: string, more?: () => Promise<unknown>, moreFailed = '') =>
    run(async () => {
      settings.settle?.(form.value!)
      const wrong = settings.mistake(form.value!, Boolean(more))
      if (wrong) return toast(wrong)
      const sent = changes()
      try {
        await send(sent)
      } catch (error) {
        return toastTimeout(error)
      }
      Object.assign(loaded, sent)
      settings.saved(Object.keys(sent) as (keyof Row)[])
      try {
        await more?.()
      } catch (error) {
        return toastTimeout(error, moreFailed)
      }
      toast(done)
      if (more) settings.saved([])
      if (isOnTop()) await goBack()
    })

  const pictures = computed({
    get: () => (form.value?.filePath ? [form.value.filePath] : []),
    set: ([address = '']) => void (form.value!.filePath = address),
  })

  return {
    form,
    pictures,
    state,
    reason,
    reload,
    busy,
    isSpecified,
    openSpecifications,
    save: () => submit('保存成功'),
    saveAndSell: () => submit(settings.soldText ?? '上架成功', () => settings.putOnSale(id), '上架失败'),
  }
}
