/** The first `max` 16-bit units of a text; a character that the cut would halve is left out. */
export function cutText(text: string, max: number) {
  const cut = text.slice(0, max)
  return text.length > max && /[\uD800-\uDBFF]$/.test(cut) ? cut.slice(0, -1) : cut
}
