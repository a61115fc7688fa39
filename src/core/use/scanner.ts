import { getCurrentInstance, onScopeDispose } from 'vue'

/** A longer pause between two characters is a person's, and so is a longer time for each on the whole. */
const KEY_GAP_MS = 80
/** A scanner may rest as long as this in the middle of a code, also twice in a row; a person does so on and on. */
const LONGEST_REST_MS = 500
const MOST_RESTS = 2
/** Enter ends a scan only this soon after the last character. */
const ENTER_GAP_MS = 4 * KEY_GAP_MS
/** Some scanners end each code with two. */
const SECOND_ENTER_MS = 150
const SHORTEST_SCAN = 8
const FIRST_SIGN_OF_A_SCAN = 3

const TAKES_TEXT = 'input:not([readonly]), textarea, [contenteditable]'
/**
 * The control kit's dialogs, drawers and questions, without those that are hidden or fade away, and the notice of
 * a page that did not load.
 */
const OPEN_DIALOG = '.el-overlay:not([style*="display: none"]):not([class*="-leave-"]), dialog[open]'

const isField = (target: unknown) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

export function topDialog(): HTMLElement | undefined {
  const level = (dialog: HTMLElement) => Number(dialog.style.zIndex)
  return [...document.querySelectorAll<HTMLElement>(OPEN_DIALOG)].sort((a, b) => level(b) - level(a))[0]
}

export interface ScannerOptions {
  /** A few quick characters have come: a scan is probably on its way. */
  onReading?: () => void
  /** F2, the key that makes ready for the next scan. */
  onReady?: () => void
  /** Finds the dialog that it belongs to, for a component that holds one. */
  inside?: () => Element | undefined
}

/**
 * Reads a scanner or card reader that is attached as a keyboard, until the screen is left:
 *
 *     useScanner((code) => check(code))
 *
 * A scan counts wherever the focus is, and what it typed over there comes back. Behind an open dialog it
 * does nothing; a component inside the dialog can have a scanner of its own. `ScanInput` and `ReaderInput`
 * bring theirs along. Without `onCode` nobody waits for codes: one may be meant for a field, but its Enter
 * never presses a button.
 */
export function useScanner(
  onCode?: (code: string) => void,
  { onReading, onReady, inside }: ScannerOptions = {},
) {
  const screen = getCurrentInstance()?.proxy
  let typed = ''
  // Keys are judged by when they were pressed: a slow machine handles them late and all at once.
  let startedAt = 0
  let typedAt = 0
  let scannedAt = -Infinity
  /** Pauses that followed each other, up to the last character. */
  let rests = 0
  let shiftOpen = false
  /** What stood in each field before the code was typed over it, and what its keys have made of that. */
  const typedInto = new Map<EventTarget | null, { before: string; now: string }>()

  function isCovered(): boolean {
    const dialog = topDialog()
    return !!dialog && !dialog.contains(inside ? (inside() ?? null) : screen?.$el)
  }

  function forget(): void {
    typed = ''
    shiftOpen = false
  }

  /** What nobody typed, such as the name from the card before, came in meanwhile and stays. */
  function noteField({ target }: Event): void {
    if (!isField(target) || typedInto.get(target)?.now === target.value) return
    typedInto.set(target, { before: target.value, now: target.value })
  }

  function onInput({ target }: Event): void {
    const field = typedInto.get(target)
    if (field && isField(target)) field.now = target.value
  }

  function takeBack(): void {
    for (const [field, { before, now }] of typedInto) {
      if (!isField(field) || field.value !== now || before === now) continue
      field.value = before
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }

  function onCharacter(event: KeyboardEvent): void {
    const gap = event.timeStamp - typedAt
    rests = gap > KEY_GAP_MS ? rests + 1 : 0
    // A scanner sends Shift before a capital; any other Shift is a person's.
    const isTyping = gap > LONGEST_REST_MS || rests > MOST_RESTS || (shiftOpen && !event.shiftKey)
    if (!typed || isTyping) {
      typed = ''
      startedAt = event.timeStamp
      rests = 0
      typedInto.clear()
    }
    noteField(event)
    typed += event.key
    typedAt = event.timeStamp
    shiftOpen = false
    if (onReading && typed.length >= FIRST_SIGN_OF_A_SCAN && !isCovered()) onReading()
  }

  /** Nobody else sees this Enter: it would press the button, or choose the option, that has the focus. */
  function keep(event: KeyboardEvent): void {
    event.preventDefault()
    event.stopPropagation()
  }

  function onEnter(event: KeyboardEvent): void {
    const code = typed
    const isScan =
      code.length >= SHORTEST_SCAN &&
      typedAt - startedAt <= code.length * KEY_GAP_MS &&
      event.timeStamp - typedAt <= ENTER_GAP_MS &&
      !shiftOpen
    forget()
    if (!code && event.timeStamp - scannedAt < SECOND_ENTER_MS) return keep(event)
    if (!isScan) return
    scannedAt = event.timeStamp
    const isForOthers = !onCode || isCovered()
    // A field, such as one of the dialog, may be meant for the code.
    if (isForOthers && (event.target as Element).matches(TAKES_TEXT)) return
    keep(event)
    if (isForOthers) return
    takeBack()
    onCode(code)
  }

  function onKey(event: KeyboardEvent): void {
    if (event.key === 'F2' && onReady && !isCovered()) {
      event.preventDefault()
      onReady()
    }
    if (event.key === 'Enter') onEnter(event)
    else if (event.key === 'Shift') shiftOpen = true
    // A key that is held down is as quick as a scanner. What the browser fills in by itself names no key.
    else if (event.key?.length !== 1 || event.repeat || event.ctrlKey || event.altKey || event.metaKey)
      forget()
    else onCharacter(event)
  }

  window.addEventListener('keydown', onKey, { capture: true })
  window.addEventListener('input', onInput)
  onScopeDispose(() => {
    window.removeEventListener('keydown', onKey, { capture: true })
    window.removeEventListener('input', onInput)
  })
}
