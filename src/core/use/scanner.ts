import { onScopeDispose } from 'vue'

/** A longer pause between two characters is a person's. */
const KEY_GAP_MS = 80
/** Enter ends a scan only this soon after the last character. */
const ENTER_GAP_MS = 4 * KEY_GAP_MS
const SHORTEST_SCAN = 8
const FIRST_SIGN_OF_A_SCAN = 3

const CONTROLS_WITHOUT_TEXT = [
  'button',
  'checkbox',
  'color',
  'file',
  'image',
  'radio',
  'range',
  'reset',
  'submit',
]

function takesText(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement)
    return !target.readOnly && !CONTROLS_WITHOUT_TEXT.includes(target.type)
  return target instanceof HTMLTextAreaElement || (target instanceof HTMLElement && target.isContentEditable)
}

export interface ScannerOptions {
  /** While this holds, for instance with a dialog open, scans and F2 do nothing. */
  ignoreWhile?: () => boolean
  /** A few quick characters have come: a scan is probably on its way. */
  onReading?: () => void
  /** F2, the key that makes ready for the next scan. */
  onReady?: () => void
}

/**
 * Reads a barcode scanner that is attached as a keyboard, wherever the focus is, until the screen is
 * left. Its pace tells it from a typing person. In a text field Enter belongs to the field; the
 * screen's own scan box asks there with `takeScan`.
 */
export function useScanner(onCode: (code: string) => void, options: ScannerOptions = {}) {
  let typed = ''
  let typedAt = -Infinity
  let shiftOpen = false
  /** The field that is typed into, and what stood there before. */
  let field: HTMLInputElement | undefined
  let textBefore = ''

  function forget() {
    typed = ''
    shiftOpen = false
  }

  /** The code, when what was just typed came from the scanner; for the Enter of the scan box. */
  function takeScan(at = performance.now()): string | undefined {
    const isScan = typed.length >= SHORTEST_SCAN && at - typedAt <= ENTER_GAP_MS && !shiftOpen
    const code = isScan ? typed : undefined
    forget()
    return code
  }

  /** The same for a field that isn't meant for codes: what the scan has typed over stands there again. */
  function takeScanBack(event: KeyboardEvent): string | undefined {
    const code = takeScan(event.timeStamp)
    if (code && field === event.target) {
      field.value = textBefore
      field.dispatchEvent(new Event('input'))
    }
    return code
  }

  function onKey(event: KeyboardEvent) {
    const ignored = options.ignoreWhile?.() ?? false
    if (event.key === 'F2' && options.onReady && !ignored) {
      event.preventDefault()
      options.onReady()
    }
    if (event.key === 'Enter') {
      const code = takeScan(event.timeStamp)
      if (!code || takesText(event.target)) return
      // Otherwise the scanner's Enter presses the button that has the focus.
      event.preventDefault()
      if (!ignored) onCode(code)
    } else if (event.key === 'Shift') {
      shiftOpen = true
    } else if (event.key.length > 1 || event.ctrlKey || event.altKey || event.metaKey) {
      forget()
    } else {
      // A scanner sends Shift before a capital; any other Shift is a person's.
      const goesOn = typed && event.timeStamp - typedAt <= KEY_GAP_MS && (!shiftOpen || event.shiftKey)
      if (!goesOn) {
        field = event.target instanceof HTMLInputElement ? event.target : undefined
        textBefore = field?.value ?? ''
      }
      typed = goesOn ? typed + event.key : event.key
      typedAt = event.timeStamp
      shiftOpen = false
      if (typed.length >= FIRST_SIGN_OF_A_SCAN && !ignored) options.onReading?.()
    }
  }

  window.addEventListener('keydown', onKey)
  onScopeDispose(() => window.removeEventListener('keydown', onKey))

  return { takeScan, takeScanBack }
}
