import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { usePagedList } from '@/composables/usePagedList'
import { toast } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { useSaveQueue } from '../goods/useSaveQueue'
import type { SellableSpecification } from './specificationFigures'

export interface SpecificationStore<Row> {
  select: (page: PageQuery) => Promise<ApiResponse<Row[]>>
  update: (specification: Row) => Promise<ApiResponse>
}

/** The specifications of one goods; their fields are edited in place. */
export function useSpecificationList<Row extends SellableSpecification>(calls: SpecificationStore<Row>) {
  const list = usePagedList<Row>({
    load: (page, size) => queue.read(() => calls.select({ page, size })),
  })
  const queue = useSaveQueue<Row>({
    // The server has no call for one of them.
    async read(id) {
      const { data } = await calls.select({ page: 1, size: 1000 })
      const row = data?.find((one) => sameId(one.id, id))
      if (row) return row
      toast('规格不存在')
      throw new Error('Deleted elsewhere')
    },
    save: calls.update,
    show: (row) => list.change(row.id, row),
  })

  function save(id: Id, part: Partial<Row>, pieces?: number) {
    list.change(id, part)
    return queue.change(id, part, pieces)
  }

  return { list, queue, save }
}
