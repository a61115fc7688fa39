import type { Markup } from './markup'

interface PrintWindow {
  width?: number
  height?: number
  /** Time for the page to draw its pictures before the print dialog stops everything. */
  delayMs?: number
}

/** Prints a complete page from a window of its own, which stays open. Null when the browser blocked the window. */
export function openPrintWindow(
  content: Markup,
  { width = 760, height = 900, delayMs = 300 }: PrintWindow = {},
): Window | null {
  const page = window.open('', '_blank', `width=${width},height=${height}`)
  if (!page) return null
  page.document.open()
  page.document.write(String(content))
  // Opening the document dropped all listeners, and closing it may already end the loading.
  page.addEventListener('load', () => setTimeout(() => page.print(), delayMs))
  page.document.close()
  return page
}

/** The same for who only has to know whether the window opened. */
export const printPage = (content: Markup, options?: PrintWindow): boolean =>
  !!openPrintWindow(content, options)

const FRAME_DRAWS_MS = 200
const FRAME_STAYS_MS = 1000

/** Prints a complete page from a hidden frame, without leaving the screen; done once it has been printed. */
export async function printInFrame(content: Markup): Promise<void> {
  const frame = document.createElement('iframe')
  frame.setAttribute('aria-hidden', 'true')
  frame.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 0; height: 0; border: 0'
  frame.srcdoc = String(content)
  const drawn = new Promise((draw) => {
    frame.addEventListener('load', () => setTimeout(draw, FRAME_DRAWS_MS), { once: true })
  })
  document.body.append(frame)
  await drawn
  const { contentWindow } = frame
  if (!contentWindow) return // The page was left meanwhile.
  contentWindow.focus()
  contentWindow.print()
  setTimeout(() => frame.remove(), FRAME_STAYS_MS)
}
