/** A row as its card gets it: a copy that knows its place in the list. Changes belong into the list itself. */
export type Placed<Item> = Item & { index: number }

export interface Cell<Item> {
  key: string
  item: Placed<Item>
  /** Place in its column. */
  index: number
}

/** Cards that are drawn, or left out while they are far from the screen, together. */
const blockSize = 5

export type Column<Item> = Cell<Item>[][]

function hasSameFields<Record extends object>(one: Record, other: Record) {
  const fields = Object.keys(one) as (keyof Record)[]
  return fields.length === Object.keys(other).length && fields.every((field) => one[field] === other[field])
}

/**
 * Deals rows into columns by their place alone, so that nothing has to be measured and nothing moves later.
 * Rows and blocks that stay as they were are handed out again, so that their cards have nothing to draw.
 */
export function dealIntoColumns<Item extends object>() {
  const copies = new WeakMap<Item, Placed<Item>>()
  let before: Column<Item>[] = []

  function copyOf(item: Item, index: number) {
    const copy = { ...item, index }
    const known = copies.get(item)
    if (known && hasSameFields(copy, known)) return known
    copies.set(item, copy)
    return copy
  }

  function blockOf(cells: Cell<Item>[], known: Cell<Item>[] = []) {
    const stays = ({ key, item }: Cell<Item>, index: number) => item === known[index]?.item && key === known[index].key
    return cells.length === known.length && cells.every(stays) ? known : cells
  }

  return (items: readonly Item[], columns: number) => {
    const count = Math.max(1, Math.floor(columns) || 1)
    const dealt = Array.from({ length: count }, (): Column<Item> => [])
    const keys = new Set<string>()
    items.forEach((item, at) => {
      const column = dealt[at % count]!
      const index = Math.floor(at / count)
      const { id } = item as { id?: unknown }
      const ownKey = `${at % count}_${index}`
      let key = id === undefined || id === null ? ownKey : String(id)
      // A feed that grew between two pages sends a row twice.
      if (keys.has(key)) key += `_${ownKey}`
      keys.add(key)
      if (index % blockSize === 0) column.push([])
      column[column.length - 1]!.push({ key, item: copyOf(item, at), index })
    })
    before = dealt.map((column, at) => column.map((block, index) => blockOf(block, before[at]?.[index])))
    return before
  }
}

/** The columns as they stand with the first rows alone. */
export const withFirst = <Item>(rows: number, columns: Column<Item>[]) =>
  columns.map((column, at) => {
    const cells = Math.ceil((rows - at) / columns.length)
    return column.slice(0, Math.ceil(cells / blockSize)).map((block, index) => {
      const left = cells - index * blockSize
      return block.length <= left ? block : block.slice(0, left)
    })
  })
