import { css, html, printedPage } from '@/core/lib/markup'
import { printPage } from '@/core/lib/printing'
import type { TicketOrder } from '@/core/records/orders'

const STYLE = css`
  body {
    margin: 0;
    padding: 26px;
    font-family: 'PingFang SC', 'Microsoft YaHei', sans-serif;
    text-align: center;
  }
  h1 {
    margin: 0 0 12px;
    font-size: 20px;
  }
  img {
    width: 260px;
    height: 260px;
  }
  .number {
    margin-top: 10px;
    font-family: monospace;
  }
  .date {
    margin-top: 4px;
    color: #666;
    font-size: 13px;
  }
`

/** A page with one ticket and QR code for the whole order. */
export const reprintPage = (order: TicketOrder, pictureUrl: string) =>
  printedPage(
    '票面打印',
    STYLE,
    html`<h1>${order.ticketTypeName}</h1>
      <img src="${pictureUrl}" alt="" />
      <div class="number">${order.orderNo}</div>
      <div class="date">${order.bookDate} ${order.slot}</div>`,
  )

/** Prints the order's ticket. Returns false if the browser blocked the window. */
export const reprint = (order: TicketOrder, pictureUrl: string): boolean =>
  printPage(reprintPage(order, pictureUrl), { width: 460, height: 680, delayMs: 400 })
