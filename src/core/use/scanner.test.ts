import { afterEach, describe, expect, it, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import { useScanner, type ScannerOptions } from './scanner'

const REST = 'rest'
const SHORT_REST = 'short rest'
/** When the next key is pressed. The page handles them all at once, like a busy machine. */
let clock = 0

/** Sends keys to whatever has the focus, which takes the characters as a field does. */
function press(keys: string[], gapMs = 10): KeyboardEvent {
  let event = new KeyboardEvent('keydown')
  for (const key of keys) {
    clock += key === REST ? 300 : key === SHORT_REST ? 110 : gapMs
    if (key === REST || key === SHORT_REST) continue
    event = new KeyboardEvent('keydown', {
      key,
      shiftKey: /^[A-Z]$/.test(key),
      bubbles: true,
      cancelable: true,
    })
    Object.defineProperty(event, 'timeStamp', { value: clock })
    const target = document.activeElement!
    target.dispatchEvent(event)
    if (key.length !== 1 || !(target instanceof HTMLInputElement)) continue
    target.value += key
    target.dispatchEvent(new Event('input', { bubbles: true }))
  }
  return event
}

/** A scanner sends Shift before a capital. */
const scan = (code: string) =>
  press([...code, 'Enter'].flatMap((key) => (/^[A-Z]$/.test(key) ? ['Shift', key] : [key])))

function focusOn(html: string) {
  document.body.innerHTML = html
  const element = document.querySelector<HTMLElement>('[autofocus]')!
  element.focus()
  return element as HTMLInputElement
}

function scannerScreen(options?: ScannerOptions) {
  clock += 10_000
  const onCode = vi.fn<(code: string) => void>()
  stop = inScreen(() => useScanner(onCode, options)).leave
  return onCode
}
let stop = () => {}
afterEach(() => stop())

describe('the scanner', () => {
  it.each([
    ['a button, which its Enter does not press', '<button autofocus>退票</button>'],
    ['an amount, which stays what it was', '<input autofocus value="200">'],
    ['an open select, which chooses nothing', '<input autofocus role="combobox" readonly value="成人票">'],
  ])('is read with the focus on %s', (_, html) => {
    const onCode = scannerScreen()
    const focused = focusOn(html)
    const { value } = focused
    const seen = vi.fn()
    focused.addEventListener('keydown', ({ key }) => key === 'Enter' && seen())
    expect(scan('TK20260131').defaultPrevented).toBe(true)
    expect(press(['Enter'], 100).defaultPrevented).toBe(true) // Some scanners end with two.
    scan('TP1.W2703')
    expect(onCode.mock.calls).toEqual([['TK20260131'], ['TP1.W2703']])
    expect(seen).not.toHaveBeenCalled()
    expect(focused.value).toBe(value)
  })

  it('leaves nothing in any field, and takes nothing that came in meanwhile', () => {
    scannerScreen()
    const [name, sum] = focusOn('<input autofocus><input value="200">').parentElement!.querySelectorAll(
      'input',
    )
    press([...'TK2026'])
    name!.value = '李安娜'
    press([...'0131'])
    sum!.focus()
    press([...'00001', 'Enter'])
    expect([name!.value, sum!.value]).toEqual(['李安娜', '200'])
  })

  it.each<[string, string[]]>([
    ['in the middle', [...'TK2026', REST, ...'013100001']],
    ['after the first character', ['T', REST, ...'K2026013100001']],
    ['twice in a row', ['T', REST, 'K', REST, ...'2026013100001']],
    ['again and again', ['TK', '20', '26', '01', '31', '00001'].flatMap((some) => [...some, SHORT_REST])],
  ])('may rest %s', (_, keys) => {
    const onCode = scannerScreen()
    focusOn('<input autofocus>')
    press([...keys, 'Enter'])
    expect(onCode).toHaveBeenCalledWith('TK2026013100001')
  })

  it('does not take what was typed before for the beginning of the code', () => {
    const onCode = scannerScreen()
    const box = focusOn('<input autofocus>')
    press([...'138'], 150)
    press([REST])
    scan('TK2026013100001')
    expect(onCode).toHaveBeenCalledWith('TK2026013100001')
    expect(box.value).toBe('138')
  })

  it.each<[string, () => void]>([
    ['typing', () => press([...'13800138000'], 120)],
    [
      'typing in quick pairs',
      () => ['13', '80', '01', '38', '00'].forEach((two) => press([REST, ...two], 60)),
    ],
    ['typing in groups', () => ['138', '0013', '8000'].forEach((some) => press([REST, ...some], 60))],
    ['a short code', () => press([...'1234567'])],
    ['a late Enter', () => press([...'12345678', REST, REST])],
    ['a Shift between digits', () => press([...'1234', 'Shift', ...'5678'])],
    ['a Backspace in between', () => press([...'1234', 'Backspace', ...'5678'])],
  ])('is not mistaken for %s', (_, type) => {
    const onCode = scannerScreen()
    focusOn('<button autofocus></button>')
    type()
    expect(press(['Enter']).defaultPrevented).toBe(false)
    expect(onCode).not.toHaveBeenCalled()
  })

  it('does nothing behind an open dialog, whose fields keep the code', () => {
    const onReady = vi.fn()
    const onCode = scannerScreen({ onReady })
    const overlay = (inner: string, style = '') => `<div class="el-overlay" style="${style}">${inner}</div>`
    for (const html of [
      overlay('<button autofocus>退出登录</button>'),
      '<dialog open><button autofocus>返回</button></dialog>',
    ]) {
      focusOn(html)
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
    expect([onCode.mock.calls, onReady.mock.calls]).toEqual([[['12345678']], [[]]])
  })

  it('only keeps the Enter off buttons where nobody waits for codes', () => {
    clock += 10_000
    stop = inScreen(() => useScanner()).leave
    focusOn('<button autofocus>确认交班</button>')
    expect(scan('12345678').defaultPrevented).toBe(true)
    const field = focusOn('<input autofocus>')
    expect(scan('12345678').defaultPrevented).toBe(false)
    expect(field.value).toBe('12345678')
  })

  it('ends with its screen', () => {
    const onCode = scannerScreen()
    stop()
    focusOn('<button autofocus></button>')
    scan('12345678')
    expect(onCode).not.toHaveBeenCalled()
  })
})
