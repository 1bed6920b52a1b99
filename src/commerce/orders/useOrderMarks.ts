import { ref, shallowRef } from 'vue'
import type { OrderMark } from '@/api/orderMark'
import { confirmDialog, toast } from '@/platform/messages'
import { changeStored, storedList } from '@/utils/changeStored'

interface Marked {
  markContent?: string | null
}
interface MarkCalls<Order> {
  most: number
  /** The marks as they are on the server. */
  read: (order: Order) => Promise<unknown>
  write: (order: Order, markContent: string, isMore: boolean) => Promise<unknown>
  saved: (order: Order, markContent: string) => void
}

export const marksOf = ({ markContent }: Marked) => storedList<OrderMark>(markContent)

/** Words on single orders: one is added by `MarkOrderPopup`, or removed at a tap. */
export function useOrderMarks<Order extends Marked>({ most, read, write, saved }: MarkCalls<Order>) {
  const isMarking = ref(false)
  const marked = shallowRef<Order>()

  function start(order: Order) {
    if (marksOf(order).length >= most) return toast(`标记不超过${most}个`)
    marked.value = order
    isMarking.value = true
  }

  async function change(order: Order, step: { add: OrderMark } | { remove: OrderMark }, done: string) {
    const calls = { read: () => read(order), write: (text: string) => write(order, text, 'add' in step) }
    const { isDone, text } = await changeStored(calls, step)
    if (text !== undefined) saved(order, text)
    if (isDone) toast(done)
  }

  const add = (mark: OrderMark) => change(marked.value!, { add: mark }, '标记成功')
  async function remove(order: Order, mark: OrderMark) {
    if (await confirmDialog('确定要删除此标记吗？', { danger: true, title: '删除标记' }))
      await change(order, { remove: mark }, '删除成功')
  }

  return { isMarking, start, add, remove }
}
