import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import { openPrintWindow } from '@/core/lib/printing'
import { message } from '@/core/ui/message'

/** One order on a printed ticket. */
export interface PrintedTicket {
  name: string
  qty: number
  /** URL of the QR image, or an empty text. */
  picture: string
  orderNo: string
  /** Date and, if there is one, time slot of the visit. */
  date: string
  /** Explains how the visitor can enter. */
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

const ticketBlock = ({ name, qty, picture, orderNo, date, hint }: PrintedTicket): Markup =>
  html`<section>
    <h1>${name} × ${qty}</h1>
    ${picture && html`<img src="${picture}" alt="" />`}
    <p class="number">${orderNo}</p>
    <p class="note">${date}</p>
    <p class="note">${hint}</p>
  </section>`

export const printedTicketsPage = (tickets: PrintedTicket[]): Markup =>
  printedPage('门票打印', STYLE, html`${tickets.map(ticketBlock)}`)

/** After this time a window has started to print, and the browser closes it only when printing has ended. */
const PRINT_START_MS = 2000

let printWindow: { page: Window; openedAt: number } | undefined

/** Closes the print window, so that the next visitor doesn't see its codes. Tickets that were requested still print. */
export function closePrintWindow(): void {
  if (!printWindow) return
  const { page, openedAt } = printWindow
  printWindow = undefined
  setTimeout(() => page.close(), openedAt + PRINT_START_MS - performance.now())
}

/** Prints from a new window, which closes after printing. Returns false if the browser blocked the window. */
export function printTickets(tickets: PrintedTicket[]): boolean {
  closePrintWindow()
  const page = openPrintWindow(printedTicketsPage(tickets), { width: 700, height: 880 })
  if (!page) {
    message.warning('浏览器拦截了打印窗口')
    return false
  }
  printWindow = { page, openedAt: performance.now() }
  page.addEventListener('afterprint', () => page.close())
  return true
}
