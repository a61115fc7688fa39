import { orderApi } from '@/core/api/orders'
import type { OrderCert } from '@/core/records/orders'

/** Costs ¥60 and needs no names. */
const SENIOR_TICKET = 3

/** Sells tickets for today at the ticket window. The signed-in user needs an open shift. */
export async function sellTickets(qty: number, certs: OrderCert[] = []) {
  const sale = { ticketTypeId: SENIOR_TICKET, qty, certs, channel: 'window' }
  const { orderNo } = await orderApi.create(sale)
  const { qrcode } = await orderApi.pay({ orderNo, payMethod: 'wx' })
  return { orderNo, qrcode }
}
