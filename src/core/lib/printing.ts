import type { Markup } from './markup'

interface PrintWindow {
  width?: number
  height?: number
  /** Time for the page to draw its pictures, which stops when the print dialog opens; 300 by default. */
  delayMs?: number
}

/** Prints a page from a new window, which stays open. Returns null if the browser blocked the window. */
export function openPrintWindow(
  content: Markup,
  { width = 760, height = 900, delayMs = 300 }: PrintWindow = {},
): Window | null {
  const page = window.open('', '_blank', `width=${width},height=${height}`)
  if (!page) return null
  page.document.open()
  page.document.write(String(content))
  // Not earlier, because `open()` removes all listeners, and not later, because `close()` may fire "load".
  page.addEventListener('load', () => setTimeout(() => page.print(), delayMs))
  page.document.close()
  return page
}

/** Like `openPrintWindow`, but only returns whether the window opened. */
export const printPage = (content: Markup, options?: PrintWindow): boolean =>
  !!openPrintWindow(content, options)

const FRAME_DRAWS_MS = 200
const FRAME_STAYS_MS = 1000

/** Prints a page from a hidden frame, so that no window opens. Resolves after printing. */
export async function printInFrame(content: Markup): Promise<void> {
  const frame = document.createElement('iframe')
  frame.setAttribute('aria-hidden', 'true')
  frame.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 0; height: 0; border: 0'
  frame.srcdoc = String(content)
  const drawn = new Promise((resolve) => {
    frame.addEventListener('load', () => setTimeout(resolve, FRAME_DRAWS_MS), { once: true })
  })
  document.body.append(frame)
  await drawn
  const { contentWindow } = frame
  if (!contentWindow) return // The user has left the page.
  contentWindow.focus()
  contentWindow.print()
  setTimeout(() => frame.remove(), FRAME_STAYS_MS)
}
