import { isKeyboardOpen, isWriting } from '../keyboard'

const formerFocus = new WeakMap<Element, HTMLElement>()

/**
 * A question takes the focus: screen readers read it, and a key no longer presses what lies beneath. The question itself,
 * not one of its buttons: a second Enter would answer it.
 */
export function takeFocus(mask: Element) {
  // The soft keyboard closes now. Back after the answer, it would cover what that has led to: whoever writes on taps. A
  // phone's back key has closed it before, and left its field the focus.
  if (!isKeyboardOpen.value && !(__PHONE__ && isWriting())) {
    const focused = document.activeElement as HTMLElement
    // A choice may lead to a question, which comes while the sheet with the chosen button still fades.
    formerFocus.set(mask, formerFocus.get(focused.closest('.mask')!) ?? focused)
  }
  ;(mask.firstElementChild as HTMLElement).focus({ preventScroll: true })
}

/** When the question has faded away. Somebody may have put the focus elsewhere by then. */
export function giveFocusBack(mask: Element) {
  if (document.activeElement === document.body) formerFocus.get(mask)?.focus({ preventScroll: true })
}
