/** A row as its card gets it: a copy that knows its place in the list. Changes belong into the list itself. */
export type Placed<Item> = Item & { index: number }

interface Cell<Item> {
  key: string
  item: Placed<Item>
}

/**
 * Deals rows into columns by their place alone, so that nothing has to be measured and nothing moves later.
 * A row that stays where it was keeps its copy, so that its card has nothing to draw again.
 */
export function dealIntoColumns<Item extends object>() {
  const copies = new WeakMap<Item, Placed<Item>>()

  function copyOf(item: Item, index: number) {
    const known = copies.get(item)
    if (known?.index === index) return known
    const copy = { ...item, index }
    copies.set(item, copy)
    return copy
  }

  return (items: readonly Item[], columns: number) => {
    const count = Math.max(1, Math.floor(columns) || 1)
    const dealt = Array.from({ length: count }, (): Cell<Item>[] => [])
    const keys = new Set<string>()
    items.forEach((item, index) => {
      const column = dealt[index % count]!
      const { id } = item as { id?: unknown }
      const place = `${index % count}_${column.length}`
      let key = id === undefined || id === null ? place : String(id)
      // A feed that grew between two pages sends a row twice.
      if (keys.has(key)) key += `_${place}`
      keys.add(key)
      column.push({ key, item: copyOf(item, index) })
    })
    return dealt
  }
}
