import { escapeHtml } from '@/core/lib/escapeHtml'
import { printPage } from '@/core/lib/printing'
import type { TicketOrder } from '@/core/records/orders'

/** One ticket for the whole order, with its QR code. */
export const reprintPage = (order: TicketOrder, pictureUrl: string): string => `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="UTF-8" />
    <title>票面打印</title>
    <style>
      body { margin: 0; padding: 26px; font-family: 'PingFang SC', 'Microsoft YaHei', sans-serif; text-align: center }
      h1 { margin: 0 0 12px; font-size: 20px }
      img { width: 260px; height: 260px }
      .number { margin-top: 10px; font-family: monospace }
      .date { margin-top: 4px; color: #666; font-size: 13px }
    </style>
  </head>
  <body>
    <h1>${escapeHtml(order.ticketTypeName)}</h1>
    <img src="${escapeHtml(pictureUrl)}" alt="" />
    <div class="number">${escapeHtml(order.orderNo)}</div>
    <div class="date">${escapeHtml(order.bookDate)} ${escapeHtml(order.slot)}</div>
  </body>
</html>`

/** False when the browser blocked the window. */
export const reprint = (order: TicketOrder, pictureUrl: string): boolean =>
  printPage(reprintPage(order, pictureUrl), { width: 460, height: 680, delayMs: 400 })
