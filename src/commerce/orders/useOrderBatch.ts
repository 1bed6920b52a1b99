import { computed, ref } from 'vue'
import { mayBeDone, toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import type { useOrderTabs } from './useOrderTabs'
import { movedOn, type Readable } from './asShown'
import type { AnyOrder } from './orderKind'
import { useTickMode, type TickMode } from './useTickMode'

/** One thing that is done to many orders at once, and the words on its bar. */
export interface BatchMode<Order> extends TickMode<Order> {
  confirmText: string
  cancelText?: string
}

interface Options<Order extends AnyOrder> {
  orders: Pick<ReturnType<typeof useOrderTabs<Order>>, 'tab' | 'refresh' | 'renewAll' | 'patch' | 'remove'>
  modes: Record<string, BatchMode<Order>>
  /** The name of the mode that is on. */
  mode: () => string | undefined
  /** Ends the mode. */
  leave: () => void
  /** As in `useShopOrders`. */
  changed?: () => unknown
}

/** A seller's orders, ticked to do something with all of them. */
export function useOrderBatch<Order extends AnyOrder>({ orders, modes, mode, leave, changed }: Options<Order>) {
  const { tab } = orders
  const current = computed(() => modes[mode() ?? ''])
  const ticks = useTickMode(
    () => tab.value.list.rows.value,
    current,
    () => `${mode()} ${tab.value.title}`,
  )

  /** The pages to come start without ticks: nobody would look for those they had set there before. */
  async function refresh() {
    if (await orders.refresh()) ticks.clear()
  }
  async function renew() {
    ticks.clear()
    await orders.renewAll()
  }

  const sheet = ref<string>()
  /** Whether the sheet with this name is open. */
  const isOpen = (name: string) =>
    computed({ get: () => sheet.value === name, set: (on) => void (sheet.value = on ? name : undefined) })

  const { busy, run } = useBusy()
  const withTicked = (work: (ids: Id[]) => Promise<unknown>) =>
    run(async () => {
      const ids = ticks.ticked.value.map(({ id }) => id)
      if (ids.length) return work(ids)
      sheet.value = undefined
      toast('请选择要操作的订单')
    })

  async function areAsShown(kind: Readable<Order>, shown: readonly Order[], wanted?: number) {
    const moved = await movedOn(kind, shown, { wanted, pages: tab.value })
    for (const { id, now } of moved) {
      ticks.toggle(shown.find((order) => order.id === id)!)
      if (now) orders.patch(id, now)
      else orders.remove(id)
    }
    if (moved.length) sheet.value = undefined
    return !moved.length
  }

  /**
   * Does to every ticked order what a sheet has decided. The sheet stays until it has worked. Without an answer nobody
   * knows: it closes, and the orders are read again, so that they tell. With a `kind` it holds only for what shows:
   * orders that have moved on since lose their ticks, and nothing is done until their seller has looked. Who says
   * no when `ask` asks finds the sheet as it was.
   */
  const send = (
    call: (ids: Id[]) => Promise<unknown>,
    done: string,
    {
      kind,
      wanted,
      ask,
    }: { kind?: Readable<Order>; wanted?: number; ask?: (ticked: readonly Order[]) => Promise<boolean> } = {},
  ) =>
    withTicked(async (ids) => {
      const shown = ticks.ticked.value
      if (ask && !(await ask(shown))) return
      // Reading alone has changed nothing: after a broken line all stays for another try.
      if (kind && !(await areAsShown(kind, shown, wanted).catch(toastTimeout))) return
      try {
        await call(ids)
      } catch (reason) {
        toastTimeout(reason)
        if (!mayBeDone(reason)) return
        sheet.value = undefined
        return renew()
      }
      toast(done)
      sheet.value = undefined
      leave()
      changed?.()
      await renew()
    })

  return { ...ticks, current, refresh, sheet, isOpen, busy, withTicked, send }
}
