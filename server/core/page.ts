/** How lists are asked for; some pages say `pageSize`. */
export interface PageQuery {
  page?: unknown
  size?: unknown
  pageSize?: unknown
}

/** A part of a list, and how many rows the whole list has. */
export class Page<Row> {
  constructor(
    readonly rows: Row[],
    readonly total: number,
  ) {}

  map<Other>(change: (row: Row) => Other) {
    return new Page(this.rows.map(change), this.total)
  }
}

/** One page of a list, counted from 1; 10 rows unless the caller asks otherwise. */
export function page<Row>(rows: Row[], query: PageQuery) {
  const size = Math.min(Math.max(Math.trunc(Number(query.size ?? query.pageSize)) || 10, 1), 1000)
  const start = (Math.max(Math.trunc(Number(query.page)) || 1, 1) - 1) * size
  return new Page(rows.slice(start, start + size), rows.length)
}

/** For the lists that some pages want whole: they leave the page out. */
export const pageOrAll = <Row>(rows: Row[], query: PageQuery) =>
  query.page ? page(rows, query) : new Page(rows, rows.length)
