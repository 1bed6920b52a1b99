import { onScopeDispose, type Ref } from 'vue'

/** Follows the texts of a view that scrolls: their pictures come late. `grown` hears that one has another height. */
export function growingTexts(view: Readonly<Ref<HTMLElement | undefined>>, grown: () => void) {
  /** From top to bottom, with the ends in them as they were last measured. */
  const texts = new Map<HTMLElement, number[]>()
  const watcher = new ResizeObserver(grown)
  onScopeDispose(() => watcher.disconnect())

  /** Answers how to end it. */
  function follow(text: HTMLElement) {
    texts.set(text, endsIn(text))
    watcher.observe(text)
    return () => {
      texts.delete(text)
      watcher.unobserve(text)
    }
  }

  /** Answers how far they have moved what is read since they were last measured. */
  function measure() {
    let way = 0
    // What is hidden has no places to go by.
    if (!view.value?.clientHeight) return way
    for (const [text, before] of texts) {
      // That of a popup scrolls by itself.
      if (!view.value.contains(text)) continue
      const now = endsIn(text)
      const edge = topOf(view.value) - (topOf(text) - way)
      // Of the ends above the upper edge, the last stands next to what is read.
      const passed = before.filter((end) => end < edge + 1).length
      if (passed === before.length) way += now[now.length - 1]! - before[passed - 1]!
      else if (passed && now.length === before.length) way += now[passed - 1]! - before[passed - 1]!
      texts.set(text, now)
    }
    return way
  }
  return { follow, measure }
}

export const topOf = (part: Element) => part.getBoundingClientRect().top

/** Where its pictures end, and the text itself: in px below its top, as laid out, for a page opens smaller. */
function endsIn(text: HTMLElement) {
  const { top, height } = text.getBoundingClientRect()
  const scale = height ? text.offsetHeight / height : 1
  const endOf = (picture: Element) => (picture.getBoundingClientRect().bottom - top) * scale
  return [...Array.from(text.querySelectorAll('img'), endOf), text.offsetHeight]
}
