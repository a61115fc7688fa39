/* Selling and checking without a network, and what a pull may replace meanwhile. */
import { formatDate } from '@/core/lib/dates'
import type { Id } from '@/core/records/common'
import type { OfflineCheck, OfflineQuota, OfflineTicket } from '@/core/records/offlineTickets'
import type { OrderCert } from '@/core/records/orders'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { localDay, utcText } from '../shared/offlineTime'
import {
  addQuotaUsed,
  allOrNothing,
  appendTx,
  loadQuota,
  loadTx,
  markTicketUsed,
  matchOffline,
  newClientTxId,
  quotaLeft,
  saveQuota,
  saveTickets,
} from './handheldDb'
import { serviceNow } from './serviceClock'

const TICKET_NUMBER_DIGITS = 10

export interface Wish {
  type: TicketTypeOnSale
  qty: number
  holder: OrderCert
}

const stamp = (deviceId: Id | undefined) => {
  const now = serviceNow()
  return { clientTxId: newClientTxId(deviceId, loadTx().length, now), occurredAt: utcText(now) }
}

/** Gives the ticket's number, or why nothing was sold. */
export function sellOffline(
  { type: { ticketTypeId, priceCent }, qty, holder }: Wish,
  deviceId?: Id,
): { ticketNo: string } | { refusal: string } {
  const left = quotaLeft(loadQuota(), ticketTypeId)
  if (left !== undefined && left < qty) return { refusal: `离线票额不足（剩 ${left} 张）` }
  const ticketNo = `HH${String(serviceNow()).slice(-TICKET_NUMBER_DIGITS)}`
  try {
    allOrNothing(['hh_quota', 'hh_tx'], () => {
      addQuotaUsed(ticketTypeId, qty)
      appendTx({
        ...stamp(deviceId),
        txType: 'SELL',
        ticketTypeId,
        qty,
        certNo: holder.idNo,
        phone: holder.phone ?? '',
        ticketNo,
        certs: [holder],
        amountCent: priceCent * qty,
      })
    })
    return { ticketNo }
  } catch {
    return { refusal: '本机存储写入失败，没有出票，请勿收款' }
  }
}

export type CheckMethod = OfflineCheck['method']

/** The field of a search, of a request and of a record in which each method's text stands. */
const SEARCHED = { qrcode: 'ticketNo', idcard: 'certNo', phone: 'phone' } as const

/** Gives the ticket that lets somebody in, with the uses that it has left; nothing when the office must decide. */
export function checkOffline(
  method: CheckMethod,
  text: string,
  deviceId?: Id,
): { ticketTypeName: string; left: number } | undefined {
  const searched = { ticketNo: '', certNo: '', phone: '', [SEARCHED[method]]: text }
  const { hit, ticket } = matchOffline(searched, formatDate(serviceNow()))
  const base = { ...stamp(deviceId), txType: 'CHECK', method } as const
  if (!hit || !ticket) {
    allOrNothing(['hh_tx'], () => appendTx({ ...base, ...searched, matchResult: 'MISS' }))
    return undefined
  }
  const { ticketNo, ticketTypeName = '', usedCount = 0, maxUseCount = 1 } = ticket
  allOrNothing(['hh_tickets', 'hh_tx'], () => {
    markTicketUsed(ticketNo)
    appendTx({ ...base, ticketNo, matchResult: 'HIT' })
  })
  return { ticketTypeName, left: maxUseCount - usedCount - 1 }
}

/** Takes over what the service knows, and counts on top what it hasn't been told yet. */
export function takeOver(tickets: OfflineTicket[], quotas: OfflineQuota[]): void {
  const today = formatDate(serviceNow())
  const uses = new Map<string, number>()
  const sales = new Map<string, number>()
  const count = (counts: Map<string, number>, key: Id, qty: number) =>
    counts.set(String(key), (counts.get(String(key)) ?? 0) + qty)
  for (const tx of loadTx()) {
    if (tx.txType === 'SELL') {
      if (localDay(tx.occurredAt) === today) count(sales, tx.ticketTypeId, tx.qty)
    } else if (tx.matchResult === 'HIT') count(uses, tx.ticketNo, 1)
  }
  allOrNothing(['hh_tickets', 'hh_quota'], () => {
    saveTickets(
      tickets.map((row) => ({ ...row, usedCount: (row.usedCount ?? 0) + (uses.get(row.ticketNo) ?? 0) })),
    )
    saveQuota(
      quotas.map((row) => ({
        ...row,
        usedQty: (row.usedQty ?? 0) + (sales.get(String(row.ticketTypeId)) ?? 0),
      })),
    )
  })
}
