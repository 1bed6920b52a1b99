type Clean = (typed: string) => string

/** Unlike `maxlength` it counts what is left of a pasted text. What is too much goes where it was added to the former. */
function fit(text: string, former: string, maxLength: number, behindCursor: number) {
  if (text.length <= maxLength) return text
  let kept = 0
  while (kept < Math.min(former.length, maxLength) && text.endsWith(former.slice(-kept - 1))) kept++
  // Or a longer text has taken the place of some of it, or of all: the cursor stands where that ends.
  if (!text.startsWith(former.slice(0, former.length - kept))) kept = Math.min(behindCursor, maxLength)
  return text.slice(0, maxLength - kept) + text.slice(text.length - kept)
}

const readAgain = ({ target }: Event) => void target!.dispatchEvent(new Event('input'))

/**
 * Leaves in a field what `clean` takes of the typed text, with the cursor where it was: a new text sends it to the end.
 * Answers the text that counts, `former` as long as a keyboard underlines what can't stay: replaced now, it comes twice.
 */
export function cleanField(event: Event, former: string, clean: Clean, maxLength = Infinity) {
  const field = event.target as HTMLInputElement
  const cleaned = clean(field.value)
  const end = clean(field.value.slice(0, field.selectionEnd!)).length
  const text = fit(cleaned, former, maxLength, cleaned.length - end)
  if (text === field.value) return text
  if ((event as InputEvent).isComposing) {
    field.addEventListener('compositionend', readAgain, { once: true })
    return former
  }
  const cursor = end + text.length - cleaned.length
  field.value = text
  field.setSelectionRange(cursor, cursor)
  return text
}
