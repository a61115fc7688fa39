import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import { useScanner, type ScannerOptions } from './scanner'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Sends keys to whatever has the focus; a scanner sends Shift before a capital. */
function press(keys: string[], gapMs = 10): KeyboardEvent {
  let event = new KeyboardEvent('keydown')
  for (const key of keys) {
    vi.advanceTimersByTime(gapMs)
    event = new KeyboardEvent('keydown', {
      key,
      shiftKey: /^[A-Z]$/.test(key),
      bubbles: true,
      cancelable: true,
    })
    document.activeElement!.dispatchEvent(event)
  }
  return event
}

const scan = (code: string) => press([...code].flatMap((key) => (/[A-Z]/.test(key) ? ['Shift', key] : [key])))

function focusOn(html: string) {
  document.body.innerHTML = html
  const element = document.body.firstElementChild as HTMLElement
  element.focus()
  return element
}

function scannerScreen(options?: ScannerOptions) {
  const onCode = vi.fn<(code: string) => void>()
  const { used, leave } = inScreen(() => useScanner(onCode, options))
  stop = leave
  return { onCode, ...used }
}
let stop = () => {}
afterEach(() => stop())

describe('the scanner', () => {
  it.each([
    ['a button', '<button>退票</button>'],
    ['a choice', '<input type="radio">'],
    ['nothing', '<p></p>'],
  ])('is read with the focus on %s, which its Enter does not press', (_, html) => {
    const { onCode } = scannerScreen()
    focusOn(html)
    scan('TK20260131')
    expect(press(['Enter']).defaultPrevented).toBe(true)
    expect(onCode.mock.calls).toEqual([['TK20260131']])
  })

  it.each<[string, () => void]>([
    ['typing', () => press([...'12345678'], 120)],
    ['a short code', () => scan('1234567')],
    ['a late Enter', () => (scan('12345678'), vi.advanceTimersByTime(320))],
    ['a Shift between digits', () => press([...'1234', 'Shift', ...'5678'])],
    ['a Backspace in between', () => press([...'1234', 'Backspace', ...'5678'])],
  ])('is not mistaken for %s', (_, type) => {
    const { onCode } = scannerScreen()
    focusOn('<button></button>')
    type()
    expect(press(['Enter']).defaultPrevented).toBe(false)
    expect(onCode).not.toHaveBeenCalled()
  })

  it('leaves a text field its Enter; the scan box takes the scan itself', () => {
    const { onCode, takeScan } = scannerScreen()
    const box = focusOn('<input>')
    const taken: unknown[] = []
    box.addEventListener('keydown', (event) => event.key === 'Enter' && taken.push(takeScan()))
    scan('12345678')
    press(['Enter'])
    press([...'12345678', 'Enter'], 120)
    expect([taken, onCode.mock.calls]).toEqual([['12345678', undefined], []])
  })

  it('gives a field back what a scan has typed over, one scan after the other', () => {
    const { takeScanBack } = scannerScreen()
    const cash = focusOn('<input value="200">') as HTMLInputElement
    const taken: unknown[] = []
    cash.addEventListener('keydown', (event) => event.key === 'Enter' && taken.push(takeScanBack(event)))
    for (const code of ['12345678', '87654321']) {
      scan(code)
      cash.value = code
      press(['Enter'])
      expect(cash.value).toBe('200')
    }
    expect(taken).toEqual(['12345678', '87654321'])
  })

  it('does nothing while ignored, nor after the screen was left', () => {
    let dialogOpen = true
    const onReady = vi.fn()
    const { onCode } = scannerScreen({ ignoreWhile: () => dialogOpen, onReady })
    focusOn('<button>关闭</button>')
    scan('12345678')
    expect(press(['Enter']).defaultPrevented).toBe(true)
    press(['F2'])
    dialogOpen = false
    stop()
    scan('12345678')
    press(['Enter', 'F2'])
    expect([onCode.mock.calls, onReady.mock.calls]).toEqual([[], []])
  })
})
