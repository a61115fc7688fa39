import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import { openPrintWindow } from '@/core/lib/printing'
import { message } from '@/core/ui/message'

/** One order on paper. */
export interface PaperTicket {
  name: string
  qty: number
  /** Address of the QR picture; empty without one. */
  picture: string
  orderNo: string
  /** The visit's date, with its slot if it has one. */
  date: string
  /** How the gate opens. */
  hint: string
}

const STYLE = css`
  body {
    display: flex;
    flex-wrap: wrap;
    gap: 14px;
    margin: 24px;
    font-family: 'PingFang SC', 'Microsoft YaHei', sans-serif;
  }
  section {
    box-sizing: border-box;
    width: 250px;
    padding: 14px;
    border: 1px dashed #999;
    border-radius: 10px;
    text-align: center;
  }
  h1,
  p {
    margin: 0;
  }
  h1 {
    margin-bottom: 10px;
    font-size: 15px;
    font-weight: bold;
  }
  img {
    width: 180px;
    height: 180px;
  }
  .number {
    font: 11px monospace;
  }
  .note {
    margin-top: 4px;
    color: #666;
    font-size: 12px;
  }
`

const block = ({ name, qty, picture, orderNo, date, hint }: PaperTicket): Markup =>
  html`<section>
    <h1>${name} × ${qty}</h1>
    ${picture && html`<img src="${picture}" alt="" />`}
    <p class="number">${orderNo}</p>
    <p class="note">${date}</p>
    <p class="note">${hint}</p>
  </section>`

export const ticketPaper = (tickets: PaperTicket[]): Markup =>
  printedPage('门票打印', STYLE, html`${tickets.map(block)}`)

/** By then a window has begun to print, and stands still until it has. */
const PRINTS_WITHIN_MS = 2000

let opened: { page: Window; at: number } | undefined

/** The next visitor must not find the codes of the one before, who still gets the paper that was asked for. */
export function closePaper(): void {
  if (!opened) return
  const { page, at } = opened
  opened = undefined
  setTimeout(() => page.close(), at + PRINTS_WITHIN_MS - performance.now())
}

/** Prints from a window that closes once it has. Says whether the browser let it open. */
export function printTickets(tickets: PaperTicket[]): boolean {
  closePaper()
  const page = openPrintWindow(ticketPaper(tickets), { width: 700, height: 880 })
  if (!page) {
    message.warning('浏览器拦截了打印窗口')
    return false
  }
  opened = { page, at: performance.now() }
  page.addEventListener('afterprint', () => page.close())
  return true
}
