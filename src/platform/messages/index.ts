import { shallowRef } from 'vue'
import { onAppEvent } from '../events'

/**
 * Everything the app says above its pages. The views stand in MessageLayer.vue; this module is their state,
 * so that a module without a view can ask a question.
 */

// Toast: a short text. The newest replaces the one before.

export const toastText = shallowRef('')
/** The toast on screen reports a success, with a tick. */
export const toastTicked = shallowRef(false)
let toastTimer: ReturnType<typeof setTimeout> | undefined

const longestToast = 6000

export function toast(text: string, duration = 2000) {
  clearTimeout(toastTimer)
  toastText.value = text
  toastTicked.value = false
  const readingTime = Math.min(longestToast, text.length * 120)
  toastTimer = setTimeout(() => (toastText.value = ''), Math.max(duration, readingTime))
}

export function toastSuccess(text: string) {
  toast(text)
  toastTicked.value = true
}

// Overlay: blocks touches while something runs.

export const overlayTexts = shallowRef<{ text: string }[]>([])

export interface Overlay {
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

// Dialog: one at a time. A second question, a back press or a navigation settles the first as cancelled,
// so that whoever waits for it never waits for ever.

export interface DialogOptions {
  title?: string
  text?: string
  confirmText?: string
  cancelText?: string
  /** False: one button only, for a notice. */
  cancel?: boolean
  /** Asks for a text. */
  prompt?: { placeholder?: string; value?: string; maxLength?: number }
}

export interface DialogAnswer {
  confirm: boolean
  /** What was typed into a prompt; an empty text when confirmed empty. */
  value: string
  /** Nobody answered: a back press, another question or a navigation closed it. */
  dismissed?: boolean
}

interface OpenDialog extends DialogOptions {
  answer(given: DialogAnswer): void
}

export const openDialog = shallowRef<OpenDialog>()

export function askDialog(options: DialogOptions): Promise<DialogAnswer> {
  dismissDialog()
  return new Promise((resolve) => {
    const dialog: OpenDialog = {
      ...options,
      answer(given) {
        if (openDialog.value === dialog) openDialog.value = undefined
        resolve(given)
      },
    }
    openDialog.value = dialog
  })
}

/** True when there was a dialog to dismiss. */
export function dismissDialog() {
  openDialog.value?.answer({ confirm: false, value: '', dismissed: true })
}

/** True when the user confirms, false for every other way out. */
export const confirmDialog = async (text: string, options: DialogOptions = {}) =>
  (await askDialog({ text, ...options })).confirm

/** The typed text, which may be empty; undefined when cancelled. */
export async function askText(title: string, prompt: NonNullable<DialogOptions['prompt']> = {}) {
  const { confirm, value } = await askDialog({ title, prompt })
  return confirm ? value : undefined
}

// Action sheet: one choice of a list.

export interface SheetOptions {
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

/** Closes whatever question is open; true when there was one. The back key asks this first. */
export function dismissQuestion() {
  const open = openDialog.value ?? openSheet.value
  if (openDialog.value) dismissDialog()
  else openSheet.value?.choose(undefined)
  return Boolean(open)
}

onAppEvent('logout', dismissQuestion)
