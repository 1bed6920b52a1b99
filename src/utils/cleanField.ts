/** Leaves in a field what `clean` takes of the typed text, with the cursor where it was: a new text sends it to the end. */
export function cleanField(field: HTMLInputElement, clean: (typed: string) => string) {
  const text = clean(field.value)
  if (text === field.value) return text
  const cursor = clean(field.value.slice(0, field.selectionEnd!)).length
  field.value = text
  field.setSelectionRange(cursor, cursor)
  return text
}
