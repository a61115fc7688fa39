/*
 * Checks printing through a separate window and through a hidden frame. Fake timers make the waits
 * exact: each test looks one millisecond before printing is due, and again when it is. The window
 * is a fake, while the frame is a real element of the test page whose `print` is replaced.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { html } from './markup'
import { printInFrame, printPage } from './printing'

/** Stands in for the print window, and records its page and the calls of `print`. */
class FakeWindow extends EventTarget {
  text = ''
  print = vi.fn()
  document = {
    open: () => (this.text = ''),
    write: (text: string) => (this.text += text),
    // The event is sent during `close` itself, so a listener added later would miss it.
    close: () => this.dispatchEvent(new Event('load')),
  }
}

beforeEach(() => {
  vi.useFakeTimers()
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('printPage prints after the delay, and returns false if the window is blocked', () => {
  const sheet = new FakeWindow()
  const open = vi.spyOn(window, 'open').mockReturnValueOnce(sheet as never)
  expect(printPage(html`<p>票面</p>`, { width: 460, height: 680, delayMs: 400 })).toBe(true)
  expect(open.mock.lastCall?.[2]).toBe('width=460,height=680')
  expect(sheet.text).toBe('<p>票面</p>')
  vi.advanceTimersByTime(399)
  expect(sheet.print).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(sheet.print).toHaveBeenCalledOnce()

  // Browsers return null from `window.open` when they block the window.
  open.mockReturnValueOnce(null)
  expect(printPage(html`<p>票面</p>`)).toBe(false)
})

test('printInFrame prints from a hidden frame, resolves after printing and then removes the frame', async () => {
  const done = vi.fn()
  // Not awaited, because the promise settles only once the timers below are moved on.
  void printInFrame(html`<p>排班表</p>`).then(done)
  const frame = document.querySelector('iframe')!
  const page = frame.contentWindow!
  page.print = vi.fn()
  expect(page.document.body.textContent).toBe('排班表')
  // Sent by hand, so that the 200 milliseconds are counted from a known moment.
  frame.dispatchEvent(new Event('load'))
  await vi.advanceTimersByTimeAsync(199)
  expect(page.print).not.toHaveBeenCalled()
  expect(done).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(page.print).toHaveBeenCalledOnce()
  expect(done).toHaveBeenCalled()
  // The promise may resolve before the frame is gone; removal only has to happen within the next
  // second.
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.querySelector('iframe')).toBeNull()
})
