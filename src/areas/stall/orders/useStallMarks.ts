import { getOneBoothOrder, updateMarkBoothOrder, type BoothOrder } from '@/api/boothOrder'
import { useOrderMarks } from '@/commerce/orders/useOrderMarks'

/** Words that sellers put on the orders of a stall. */
export const useStallMarks = (saved: (order: BoothOrder, markContent: string) => void) =>
  useOrderMarks<BoothOrder>({
    most: 20,
    read: async ({ id }) => (await getOneBoothOrder(id)).data.markContent,
    write: ({ id, boothId }, markContent, isMore) =>
      updateMarkBoothOrder({ ...(isMore && { boothId }), id, markContent }),
    saved,
  })
