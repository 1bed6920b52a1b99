import { moved } from '@/composables/useDragSort'
import { goodsMove, type GoodsMove } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'

const placeAfter: Record<GoodsMove, (from: number, last: number) => number> = {
  [goodsMove.up]: (from) => Math.max(from - 1, 0),
  [goodsMove.top]: () => 0,
  [goodsMove.down]: (from, last) => Math.min(from + 1, last),
  [goodsMove.bottom]: (_, last) => last,
}

/** The rows with one of them moved, from where it stands by now. */
export function movedTo<Row extends { id: Id }>(rows: Row[], id: Id, direction: GoodsMove) {
  const from = rows.findIndex((row) => sameId(row.id, id))
  return from < 0 ? rows : moved(rows, from, placeAfter[direction](from, rows.length - 1))
}
