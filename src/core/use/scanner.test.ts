/*
 * Drives `useScanner` with synthetic keydown events and checks which key sequences count as a
 * scan, and what then happens to fields, buttons and dialogs. `press` advances the shared `clock`
 * and stamps its events with it, so no test waits for real time. A test first mounts a scanner,
 * then sets the focus, then sends keys. The last event is returned, and its `defaultPrevented`
 * tells whether the scanner has swallowed the key. Each screen is left after its test, or its
 * listeners on `window` would handle the next test's keys.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { mountComposable } from '#testing/mountComposable'
import { useScanner, type ScannerOptions } from './scanner'

const REST = 'rest'
const SHORT_REST = 'short rest'
/**
 * Added to the normal gap of the next key: with 10 ms, the characters around `REST` are 310 ms
 * apart, and those around `SHORT_REST` 120 ms. Both exceed the 80 ms of a quick key, but not the
 * 500 ms after which a code starts anew.
 */
const PAUSES_MS: Record<string, number> = { [REST]: 300, [SHORT_REST]: 110 }
/** The time stamp of the last key. All keys are sent at once, as if the machine had been busy. */
let clock = 0

/** Sends keys to the focused element. An input takes their characters. */
function press(keys: string[], gapMs = 10, repeat = false): KeyboardEvent {
  let event = new KeyboardEvent('keydown')
  for (const key of keys) {
    const pause = PAUSES_MS[key]
    clock += pause ?? gapMs
    if (pause) continue
    event = new KeyboardEvent('keydown', {
      key,
      repeat,
      shiftKey: /^[A-Z]$/.test(key),
      bubbles: true,
      cancelable: true,
    })
    // `timeStamp` is read-only and would hold the real time, so an own property hides it.
    Object.defineProperty(event, 'timeStamp', { value: clock })
    const target = document.activeElement!
    target.dispatchEvent(event)
    if (key.length !== 1 || !(target instanceof HTMLInputElement)) continue
    target.value += key
    // Without this event, the scanner would take the added character for text that the screen has
    // set, and leave it in the field.
    target.dispatchEvent(new Event('input', { bubbles: true }))
  }
  return event
}

/** Sends a code as a scanner does: with Shift before each capital letter, and Enter at the end. */
const scan = (code: string) =>
  press([...code, 'Enter'].flatMap((key) => (/^[A-Z]$/.test(key) ? ['Shift', key] : [key])))

/** Shows only this HTML, and focuses its element with `autofocus`. */
function focusOn(html: string) {
  document.body.innerHTML = html
  const element = document.querySelector<HTMLElement>('[autofocus]')!
  element.focus()
  return element as HTMLInputElement
}

let leaveScreen = () => {}
afterEach(() => leaveScreen())

/** Opens a screen that reads scans. Returns the function that gets their codes. */
function openScannerScreen(options?: ScannerOptions) {
  clock += 10_000
  const onCode = vi.fn<(code: string) => void>()
  leaveScreen = mountComposable(() => useScanner(onCode, options)).leave
  return onCode
}

describe('the scanner', () => {
  it.each([
    ['a button, without pressing it', '<button autofocus>退票</button>'],
    ['an amount, without changing it', '<input autofocus value="200">'],
    [
      'an open select, without choosing an option',
      '<input autofocus role="combobox" readonly value="成人票">',
    ],
  ])('is read while the focus is on %s', (_, html) => {
    const onCode = openScannerScreen()
    const focused = focusOn(html)
    const { value } = focused
    const seen = vi.fn()
    // The scanner stops the Enter in the capture phase on `window`, so it must not get here.
    focused.addEventListener('keydown', ({ key }) => key === 'Enter' && seen())
    expect(scan('TK20260131').defaultPrevented).toBe(true)
    expect(press(['Enter'], 100).defaultPrevented).toBe(true) // Some scanners send a second Enter.
    scan('TP1.W2703')
    expect(onCode.mock.calls).toEqual([['TK20260131'], ['TP1.W2703']])
    expect(seen).not.toHaveBeenCalled()
    expect(focused.value).toBe(value)
  })

  it('removes the code from all fields, but not a text that the screen has put in meanwhile', () => {
    openScannerScreen()
    const [name, sum] = focusOn('<input autofocus><input value="200">').parentElement!.querySelectorAll(
      'input',
    )
    press([...'TK2026'])
    // Sets the value without an input event. At the next key it differs from the remembered
    // "TK2026", so the name becomes the text to restore.
    name!.value = '李安娜'
    press([...'0131'])
    sum!.focus()
    press([...'00001', 'Enter'])
    expect([name!.value, sum!.value]).toEqual(['李安娜', '200'])
  })

  // The slowest case has 14 gaps of 10 ms and two rests of 300 ms: 740 ms, within the 15 × 80 =
  // 1200 ms for 15 characters.
  it.each<[string, string[]]>([
    ['in the middle', [...'TK2026', REST, ...'013100001']],
    ['after the first character', ['T', REST, ...'K2026013100001']],
    ['twice in a row', ['T', REST, 'K', REST, ...'2026013100001']],
    ['again and again', ['TK', '20', '26', '01', '31', '00001'].flatMap((some) => [...some, SHORT_REST])],
  ])('may pause %s', (_, keys) => {
    const onCode = openScannerScreen()
    focusOn('<input autofocus>')
    press([...keys, 'Enter'])
    expect(onCode).toHaveBeenCalledWith('TK2026013100001')
  })

  // After "138" at 150 ms, two pauses in a row are counted; the one before "T" is the third, which
  // starts a new code.
  it.each(['138', '13912'])('does not add %s to the code, which the user has typed before', (typed) => {
    const onCode = openScannerScreen()
    const field = focusOn('<input autofocus>')
    press([...typed], 150)
    press([REST])
    scan('TK2026013100001')
    expect(onCode).toHaveBeenCalledWith('TK2026013100001')
    expect(field.value).toBe(typed)
  })

  // In pairs and groups, quick keys reset the count of pauses, so only the average speed rules
  // them out: ten digits in pairs take 5 × 60 + 4 × 360 = 1740 ms, but 800 are allowed. Shift and
  // Backspace leave only the last four digits, too few for a scan.
  it.each<[string, () => void]>([
    ['typing', () => press([...'13800138000'], 120)],
    [
      'typing in quick pairs',
      () => ['13', '80', '01', '38', '00'].forEach((two) => press([REST, ...two], 60)),
    ],
    ['typing in groups', () => ['138', '0013', '8000'].forEach((some) => press([REST, ...some], 60))],
    ['a short code', () => press([...'1234567'])],
    ['a key that is held down', () => press([...'00000000'], 30, true)],
    ['a late Enter', () => press([...'12345678', REST, REST])],
    ['a Shift between digits', () => press([...'1234', 'Shift', ...'5678'])],
    ['a Backspace in between', () => press([...'1234', 'Backspace', ...'5678'])],
  ])('is not confused with %s', (_, type) => {
    const onCode = openScannerScreen()
    focusOn('<button autofocus></button>')
    type()
    expect(press(['Enter']).defaultPrevented).toBe(false)
    expect(onCode).not.toHaveBeenCalled()
  })

  it('reports nothing behind an open dialog, whose fields keep the code', () => {
    const onReady = vi.fn()
    const onCode = openScannerScreen({ onReady })
    const overlay = (inner: string, style = '') => `<div class="el-overlay" style="${style}">${inner}</div>`
    for (const html of [
      overlay('<button autofocus>退出登录</button>'),
      '<dialog open><button autofocus>返回</button></dialog>',
    ]) {
      focusOn(html)
      // Swallowed although nothing is reported: this Enter would press the dialog's button.
      expect(scan('12345678').defaultPrevented).toBe(true)
    }
    const field = focusOn(overlay('<input autofocus>'))
    expect(scan('12345678').defaultPrevented).toBe(false)
    expect(field.value).toBe('12345678')
    press(['F2'])
    expect([onCode.mock.calls, onReady.mock.calls]).toEqual([[], []])

    focusOn(overlay('', 'display: none') + '<button autofocus></button>')
    scan('12345678')
    press(['F2'])
    // `[[]]` is one call without arguments: a hidden overlay doesn't count as open.
    expect([onCode.mock.calls, onReady.mock.calls]).toEqual([[['12345678']], [[]]])
  })

  it('clicks no button with its Enter on a screen that reads no codes', () => {
    clock += 10_000
    leaveScreen = mountComposable(() => useScanner()).leave
    focusOn('<button autofocus>确认交班</button>')
    expect(scan('12345678').defaultPrevented).toBe(true)
    const field = focusOn('<input autofocus>')
    expect(scan('12345678').defaultPrevented).toBe(false)
    expect(field.value).toBe('12345678')
  })

  it('is not read any more after the screen was left', () => {
    const onCode = openScannerScreen()
    leaveScreen()
    focusOn('<button autofocus></button>')
    scan('12345678')
    expect(onCode).not.toHaveBeenCalled()
  })
})
