/*
 * Reads barcode scanners and card readers that are attached as a keyboard.
 *
 *     useScanner((code) => check(code))
 *
 * Such a device types the code like a user, only quicker, and ends it with Enter. Its speed distinguishes a scan from
 * typing. A scan is reported wherever the focus is: its characters are removed from the fields again, and its Enter
 * doesn't click a button. The scanner is read until the screen is left.
 *
 * While a dialog is open, the screen behind it gets no scans; a component inside the dialog can call `useScanner`
 * itself. For a screen with an input for codes, `ScanInput` and `ReaderInput` call it already.
 *
 * Without `onCode`, scans are not reported, but their Enter still doesn't click a button, which might delete or refund
 * something. `ElementPlusRoot` does this on all screens of the consoles.
 */
import { getCurrentInstance, onScopeDispose } from 'vue'

/** The characters of a scan follow each other within this time: mostly, and on average over the whole code. */
const KEY_GAP_MS = 80
/** A scanner may pause for this long within a code, but at most twice in a row. A user does so all the time. */
const LONGEST_REST_MS = 500
const MOST_RESTS = 2
/** Enter belongs to the scan only this soon after the last character. */
const ENTER_GAP_MS = 4 * KEY_GAP_MS
/** Some scanners send a second Enter. */
const SECOND_ENTER_MS = 150
const SHORTEST_SCAN = 8
/** `onReading` is called after this many quick characters. */
const FIRST_SIGN_OF_A_SCAN = 3

const TEXT_FIELDS = 'input:not([readonly]), textarea, [contenteditable]'
/** Dialogs, drawers and questions of Element Plus that are visible and not closing, and the browser's own dialogs. */
const OPEN_DIALOG = '.el-overlay:not([style*="display: none"]):not([class*="-leave-"]), dialog[open]'

const isField = (target: unknown) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

/** The open dialog that lies above all others. */
export function topDialog(): HTMLElement | undefined {
  const level = (dialog: HTMLElement) => Number(dialog.style.zIndex)
  return [...document.querySelectorAll<HTMLElement>(OPEN_DIALOG)].sort((a, b) => level(b) - level(a))[0]
}

export interface ScannerOptions {
  /** Called after a few quick characters: a scan has probably begun. */
  onReading?: () => void
  /** Called when F2 is pressed, the key for "ready for the next scan". */
  onReady?: () => void
  /** For a component that contains a dialog: returns an element inside it. Scans then count while it is open. */
  inside?: () => Element | undefined
}

/** Calls `onCode` for each scan, until the screen is left. The head of this file explains it. */
export function useScanner(
  onCode?: (code: string) => void,
  { onReading, onReady, inside }: ScannerOptions = {},
) {
  const screen = getCurrentInstance()?.proxy
  /** The characters that may become a scan. */
  let typed = ''
  // All times are those of the key events: a slow machine handles many keys late and at once.
  let startedAt = 0
  let typedAt = 0
  let scannedAt = -Infinity
  /** How many pauses in a row there were before the last character. */
  let rests = 0
  /** Shift was pressed, and no character has followed yet. */
  let isShiftOpen = false
  /** The text of each field before the scan typed into it, and the text that the scan has made of it. */
  const fieldTexts = new Map<EventTarget | null, { before: string; now: string }>()

  function isBehindDialog(): boolean {
    const dialog = topDialog()
    return !!dialog && !dialog.contains(inside ? (inside() ?? null) : screen?.$el)
  }

  function reset(): void {
    typed = ''
    isShiftOpen = false
  }

  /**
   * Stores a field's text before the scan. Text that the screen has set since the last key, such as a name from an ID
   * card, counts as text before the scan, so that it stays.
   */
  function rememberText({ target }: Event): void {
    if (!isField(target) || fieldTexts.get(target)?.now === target.value) return
    fieldTexts.set(target, { before: target.value, now: target.value })
  }

  function onInput({ target }: Event): void {
    const texts = fieldTexts.get(target)
    if (texts && isField(target)) texts.now = target.value
  }

  function removeScanFromFields(): void {
    for (const [field, { before, now }] of fieldTexts) {
      if (!isField(field) || field.value !== now || before === now) continue
      field.value = before
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }

  function onCharacter(event: KeyboardEvent): void {
    const gap = event.timeStamp - typedAt
    const isFirst = !typed || gap > LONGEST_REST_MS
    // Counts on while a user types, so that none of these characters is added to the scan that follows.
    rests = isFirst || gap <= KEY_GAP_MS ? 0 : rests + 1
    // A scanner presses Shift only right before a capital letter.
    const isLoneShift = isShiftOpen && !event.shiftKey
    if (isFirst || rests > MOST_RESTS || isLoneShift) {
      typed = ''
      startedAt = event.timeStamp
      fieldTexts.clear()
    }
    rememberText(event)
    typed += event.key
    typedAt = event.timeStamp
    isShiftOpen = false
    if (onReading && typed.length >= FIRST_SIGN_OF_A_SCAN && !isBehindDialog()) onReading()
  }

  /** Prevents the Enter of a scan from clicking the focused button or choosing an option. */
  function ignore(event: KeyboardEvent): void {
    event.preventDefault()
    event.stopPropagation()
  }

  function onEnter(event: KeyboardEvent): void {
    const code = typed
    const isScan =
      code.length >= SHORTEST_SCAN &&
      typedAt - startedAt <= code.length * KEY_GAP_MS &&
      event.timeStamp - typedAt <= ENTER_GAP_MS &&
      !isShiftOpen
    reset()
    const isSecondEnter = !code && event.timeStamp - scannedAt < SECOND_ENTER_MS
    if (isSecondEnter) return ignore(event)
    if (!isScan) return
    scannedAt = event.timeStamp
    const isForThisScreen = !!onCode && !isBehindDialog()
    // The code may be meant for the focused field, such as one of the dialog.
    if (!isForThisScreen && (event.target as Element).matches(TEXT_FIELDS)) return
    ignore(event)
    if (!isForThisScreen) return
    removeScanFromFields()
    onCode(code)
  }

  /** Whether a scanner may have sent this key as a part of a code. */
  function isCharacter({ key, repeat, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean {
    if (repeat) return false // A key that is held down repeats as quickly as a scanner types.
    const hasModifier = ctrlKey || altKey || metaKey
    return key?.length === 1 && !hasModifier // There is no `key` when the browser fills in a field.
  }

  function onKey(event: KeyboardEvent): void {
    if (event.key === 'F2' && onReady && !isBehindDialog()) {
      event.preventDefault()
      onReady()
    }
    if (event.key === 'Enter') onEnter(event)
    else if (event.key === 'Shift') isShiftOpen = true
    else if (isCharacter(event)) onCharacter(event)
    else reset()
  }

  window.addEventListener('keydown', onKey, { capture: true })
  window.addEventListener('input', onInput)
  onScopeDispose(() => {
    window.removeEventListener('keydown', onKey, { capture: true })
    window.removeEventListener('input', onInput)
  })
}
