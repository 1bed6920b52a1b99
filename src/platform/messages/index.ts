import { shallowRef } from 'vue'
import { doubleTap } from '../doubleTap'
import { onAppEvent } from '../events'

/**
 * Everything the app says above its pages. The views stand in MessageLayer.vue; this module is their state,
 * so that a module without a view can ask a question.
 */

// Toast: a short text. The newest replaces the one before.

interface Sentence {
  text: string
  /** At least so long, ms. */
  duration?: number
  isSuccess?: boolean
  isFailure?: boolean
}

export const toastText = shallowRef('')
/** The toast on screen reports a success, with a tick. */
export const toastTicked = shallowRef(false)
let toastTimer: ReturnType<typeof setTimeout> | undefined

const longestToast = 6000
/** What stood there for less nobody has read, ms. */
const glance = 1000

let shownAt = 0
/** Since the toast on screen came. */
let isTouched = false
/** The toast on screen is a failure that had to wait: nobody knows of it yet, so the next sentence comes after it. */
let isLate = false
/** The newest failure and the newest other sentence at most, in their order. */
let waiting: Sentence[] = []

function show({ text, duration = 2000, isSuccess = false }: Sentence) {
  clearTimeout(toastTimer)
  toastText.value = text
  toastTicked.value = isSuccess
  isTouched = isLate = false
  shownAt = performance.now()
  const readingTime = Math.min(longestToast, text.length * 120)
  toastTimer = setTimeout(showNext, Math.max(duration, readingTime))
}

function showNext() {
  const next = waiting.shift()
  toastText.value = ''
  isLate = false
  if (!next) return
  show(next)
  isLate = Boolean(next.isFailure)
}

const wait = (sentence: Sentence) =>
  void (waiting = [...waiting.filter(({ isFailure }) => isFailure !== sentence.isFailure), sentence])

function say(sentence: Sentence) {
  // What has waited comes first: after "发布成功" it would speak of the try before.
  if (waiting.length && !isLate) showNext()
  if (isLate && sentence.text !== toastText.value) wait(sentence)
  else show(sentence)
}

/** A touch ends the wait: whoever goes on has read what is there. */
export function noteTouch() {
  if (isLate && performance.now() - shownAt < glance) return
  isTouched = true
  isLate = false
  if (waiting.length) showNext()
}

export const toast = (text: string, duration?: number) => say({ text, duration })

export const toastSuccess = (text: string) => say({ text, isSuccess: true })

/**
 * For failures: one waits until the sentence on screen has been read, unless the screen has been touched since. Then it
 * answers that touch. Of several that wait the last is told.
 */
export function toastInTurn(text: string) {
  const failure = { text, isFailure: true }
  if (!toastText.value || isTouched) say(failure)
  else if (text !== toastText.value) wait(failure)
}

// Overlay: blocks touches while something runs.

export const overlayTexts = shallowRef<{ text: string }[]>([])

interface Overlay {
  setText(text: string): void
  close(): void
}

export function showOverlay(text: string): Overlay {
  let shown = { text }
  overlayTexts.value = [...overlayTexts.value, shown]
  return {
    setText(next) {
      const changed = { text: next }
      overlayTexts.value = overlayTexts.value.map((item) => (item === shown ? changed : item))
      shown = changed
    },
    close: () => void (overlayTexts.value = overlayTexts.value.filter((item) => item !== shown)),
  }
}

/** Runs the work beneath an overlay, which goes whatever comes of it. */
export async function withOverlay<Result>(text: string, work: (overlay: Overlay) => Promise<Result>) {
  const overlay = showOverlay(text)
  try {
    return await work(overlay)
  } finally {
    overlay.close()
  }
}

/** For whoever goes back meanwhile: what still runs must not block the page beneath. */
export const dropOverlays = () => void (overlayTexts.value = [])

// Dialog: one at a time, the others wait in line. A back press settles the one on screen as cancelled,
// a sign-out all of them, so that whoever waits for an answer never waits for ever.

export interface DialogOptions {
  title?: string
  text?: string
  confirmText?: string
  cancelText?: string
  /** What is asked can't be taken back: the button is red. */
  danger?: boolean
  /** False: one button only, for a notice. */
  cancel?: boolean
  /** Only its own buttons close it: no back press, no sign-out. */
  mustAnswer?: boolean
  /** A tap beside it leaves it unanswered, as a back press does: for a question where both buttons do something. */
  closesBeside?: boolean
  /** Asks for a text. What `mistake` finds in it is said, and the question stays for another try. */
  prompt?: { placeholder?: string; value?: string; maxLength?: number; mistake?: (typed: string) => string }
  /** Takes the question away unanswered, once it makes no sense any more. */
  signal?: AbortSignal
}

interface DialogAnswer {
  confirm: boolean
  /** What was typed into a prompt; an empty text when confirmed empty. */
  value: string
  /** Nobody answered: a back press or a sign-out closed it. */
  dismissed?: boolean
}

interface OpenDialog extends DialogOptions {
  answer(given: DialogAnswer): void
}

export const openDialog = shallowRef<OpenDialog>()

/** The dialog on screen and, behind it, those that wait. */
const dialogs = new Set<OpenDialog>()

const showNextDialog = () => void (openDialog.value ??= [...dialogs][0])

export function askDialog(options: DialogOptions): Promise<DialogAnswer> {
  return new Promise((resolve) => {
    options.signal?.addEventListener('abort', () => dialog.answer({ confirm: false, value: '', dismissed: true }))
    const dialog: OpenDialog = {
      ...options,
      answer(given) {
        dialogs.delete(dialog)
        if (openDialog.value === dialog) {
          openDialog.value = undefined
          setTimeout(showNextDialog, doubleTap)
        }
        resolve(given)
      },
    }
    dialogs.add(dialog)
    if (dialogs.size === 1) showNextDialog()
  })
}

function dismiss(dialog: OpenDialog | undefined) {
  if (!dialog?.mustAnswer) dialog?.answer({ confirm: false, value: '', dismissed: true })
}

/** True when the user confirms, false for every other way out. */
export const confirmDialog = async (text: string, options: DialogOptions = {}) =>
  (await askDialog({ text, ...options })).confirm

/** The typed text, which may be empty; undefined when cancelled. */
export async function askText(title: string, prompt: NonNullable<DialogOptions['prompt']> = {}, text?: string) {
  const { confirm, value } = await askDialog({ title, text, prompt })
  return confirm ? value : undefined
}

// Action sheet: one choice of a list.

interface SheetOptions {
  title?: string
  items: readonly (string | { label: string; hint?: string; danger?: boolean })[]
  cancelText?: string
}

interface OpenSheet extends SheetOptions {
  choose(index: number | undefined): void
}

export const openSheet = shallowRef<OpenSheet>()

/** The index of the chosen entry; undefined when cancelled. */
export function chooseAction(options: SheetOptions): Promise<number | undefined> {
  openSheet.value?.choose(undefined)
  return new Promise((resolve) => {
    const sheet: OpenSheet = {
      ...options,
      choose(index) {
        if (openSheet.value === sheet) openSheet.value = undefined
        resolve(index)
      },
    }
    openSheet.value = sheet
  })
}

/** Closes the question on screen; true when there was one or the next is about to come. The back key asks this first. */
export function dismissQuestion() {
  const open = dialogs.size > 0 || openSheet.value
  if (dialogs.size) dismiss(openDialog.value)
  else openSheet.value?.choose(undefined)
  return Boolean(open)
}

onAppEvent('logout', () => {
  for (const dialog of [...dialogs]) dismiss(dialog)
  openSheet.value?.choose(undefined)
})
