/** A row as its card gets it: a copy that knows its place in the list. Changes belong into the list itself. */
export type Placed<Item> = Item & { index: number }

interface Cell<Item> {
  key: string
  item: Placed<Item>
  /** Place in its column. */
  index: number
}

/** Cards that are drawn, or left out while they are far from the screen, together. */
const blockSize = 5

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
    const dealt = Array.from({ length: count }, (): Cell<Item>[][] => [])
    const keys = new Set<string>()
    items.forEach((item, place) => {
      const column = dealt[place % count]!
      const index = Math.floor(place / count)
      const { id } = item as { id?: unknown }
      const ownPlace = `${place % count}_${index}`
      let key = id === undefined || id === null ? ownPlace : String(id)
      // A feed that grew between two pages sends a row twice.
      if (keys.has(key)) key += `_${ownPlace}`
      keys.add(key)
      if (index % blockSize === 0) column.push([])
      column[column.length - 1]!.push({ key, item: copyOf(item, place), index })
    })
    return dealt
  }
}
