import type { Cents } from '@/core/lib/money'
import { css, html, printedPage, type Markup } from '@/core/lib/markup'
import { printPage } from '@/core/lib/printing'
import type { TicketOrderPaid } from '@/core/records/orders'
import { message } from '@/core/ui/message'

/** A paid order, for the result dialog and the printed ticket. */
export interface WindowSaleResult {
  orderNo: string
  ticketTypeName: string
  /** Cards must be activated before their first use. */
  isCard: boolean
  cardKindDesc?: string
  qty: number
  amountCent: Cents
  bookDate: string
  slot: string
  qrcode?: string
  qrcodeImageBase64?: string
  items: TicketOrderPaid['items']
  saleMode?: string
  sellTime?: string
  validUntil?: string
}

/** Returns the QR image as a data URL. The service sends it with or without the "data:" prefix. */
export const qrDataUrl = (picture?: string | null): string =>
  !picture || picture.startsWith('data:') ? (picture ?? '') : `data:image/png;base64,${picture}`

function ticketBlock(result: WindowSaleResult): Markup {
  const { saleMode, sellTime, validUntil } = result
  const soldAt = sellTime?.slice(0, 16).replace('T', ' ')
  return html`<section>
    <h1>${result.ticketTypeName}</h1>
    <img src="${qrDataUrl(result.qrcodeImageBase64)}" alt="" />
    <p class="order">${result.orderNo}</p>
    <p class="date">${result.bookDate} ${result.slot}</p>
    ${saleMode === 'REALNAME' && html`<p class="mark">实名制预约</p>`}
    <p class="time">售票 ${soldAt || '-'}</p>
    <p class="time">有效期至 ${validUntil?.slice(0, 10) || '-'}</p>
    <p class="tickets">${result.items.map(({ ticketNo }) => ticketNo).join(' / ')}</p>
  </section>`
}

const STYLE = css`
  body {
    display: flex;
    flex-wrap: wrap;
    align-items: flex-start;
    gap: 14px;
    margin: 20px;
    font-family: 'PingFang SC', system-ui, sans-serif;
  }
  section {
    box-sizing: border-box;
    width: 220px;
    padding: 12px;
    border: 1px dashed #999;
    border-radius: 10px;
    text-align: center;
    break-inside: avoid;
  }
  h1,
  p {
    margin: 0;
  }
  h1 {
    margin-bottom: 8px;
    font-size: 14px;
    font-weight: bold;
  }
  img {
    width: 170px;
    height: 170px;
  }
  .order {
    margin-top: 6px;
    font: 12px monospace;
  }
  .date {
    color: #666;
    font-size: 12px;
  }
  .mark {
    margin-top: 3px;
    color: #c2570c;
    font-size: 12px;
    font-weight: bold;
  }
  .time {
    margin-top: 2px;
    color: #334155;
    font-size: 11px;
  }
  .tickets {
    margin-top: 3px;
    color: #666;
    font-size: 11px;
    word-break: break-all;
  }
`

export const ticketPage = (results: WindowSaleResult[]): Markup =>
  printedPage('票面打印', STYLE, html`${results.map(ticketBlock)}`)

/** Prints a ticket for each order from a new window. Returns false when the browser blocked the window. */
export function printTicketPage(results: WindowSaleResult[]): boolean {
  const opened = printPage(ticketPage(results))
  if (!opened) message.warning('浏览器拦截了打印窗口，请允许弹窗后重试')
  return opened
}
