/* Selling and checking without a network. */
import type { Id } from '@/core/records/common'
import type { VerifyResult } from '@/core/records/checks'
import {
  LONGEST,
  type OfflineCheck,
  type OfflineSale,
  type OfflineTicket,
} from '@/core/records/offlineTickets'
import type { OrderCert } from '@/core/records/orders'
import { SALE_MODES } from '@/core/records/saleModes'
import { utcText } from '../shared/offlineTime'
import {
  appendTx,
  heldToday,
  loadQuota,
  loadTx,
  matchOffline,
  newClientTxId,
  noteBooked,
  quotaLeft,
  usesLeft,
  type SoldType,
} from './handheldDb'
import { serviceNow } from '@/core/http/serviceClock'

const TICKET_NUMBER_DIGITS = 10

export interface Wish {
  type: SoldType
  qty: number
  holder: OrderCert
}

/** Where something was done, and by whom. */
interface Hand {
  deviceId?: Id
  userId: number | null
}

/** `turn` counts those that are written down together. */
const stamp = ({ deviceId, userId }: Hand, turn = 0) => {
  const now = serviceNow()
  const clientTxId = newClientTxId(deviceId, loadTx().length + turn, now)
  return { clientTxId, occurredAt: utcText(now), userId }
}

const saleOf = ({ type, qty, holder }: Wish, hand: Hand, ticketNo: string): OfflineSale => ({
  ...stamp(hand),
  txType: 'SELL',
  ticketTypeId: type.ticketTypeId,
  qty,
  certNo: holder.idNo,
  phone: holder.phone ?? '',
  ticketNo,
  certs: [holder],
  amountCent: type.priceCent * qty,
})

/** The service has sold them: when the network goes, nobody gets as many again. */
export const noteSale = (wish: Wish, hand: Hand, orderNo: string): void =>
  noteBooked(saleOf(wish, hand, orderNo))

/** Gives the ticket's number, or why nothing was sold. */
export function sellOffline(wish: Wish, hand: Hand): { ticketNo: string } | { refusal: string } {
  const { type, qty, holder } = wish
  const { ticketTypeId, perCertLimit = SALE_MODES.COMMON.perCertLimit } = type
  const left = quotaLeft(loadQuota(), ticketTypeId)
  if (left !== undefined && left < qty) return { refusal: `离线票额不足（剩 ${left} 张）` }
  const { idNo } = holder
  // The service would not book more, and the visitors stand at the gate with them.
  if (idNo && heldToday(idNo) + qty > perCertLimit) {
    return { refusal: `证件尾号 ${idNo.slice(-4)} 今天最多可购 ${perCertLimit} 张，已达上限` }
  }
  const ticketNo = `HH${String(serviceNow()).slice(-TICKET_NUMBER_DIGITS)}`
  try {
    appendTx(saleOf(wish, hand, ticketNo))
    return { ticketNo }
  } catch {
    return { refusal: '本机存储写入失败，没有出票，请勿收款' }
  }
}

export type CheckMethod = OfflineCheck['method']

/** The field of a search, of a request and of a record in which each method's text stands. */
const SEARCHED = { qrcode: 'ticketNo', idcard: 'certNo', phone: 'phone' } as const

const entriesOf = (method: CheckMethod, group: OfflineTicket[], hand: Hand): OfflineCheck[] =>
  group.map(({ ticketNo }, i) => ({
    ...stamp(hand, i),
    txType: 'CHECK',
    method,
    ticketNo,
    matchResult: 'HIT',
  }))

/**
 * Entries on tickets that this machine's list doesn't know. One that is on its way may know the ticket, and not yet
 * the entry.
 */
let unlisted: Array<{ time: number; note: () => void }> = []

/** The service has let somebody in: when the network goes, nobody else comes in on their ticket. */
export function noteEntry(method: CheckMethod, text: string, hand: Hand, reply: VerifyResult): void {
  const { orderNo, qty = 1 } = reply
  // The box for codes takes ID numbers, too.
  const searched = method === 'qrcode' ? { ticketNo: text, certNo: text } : { [SEARCHED[method]]: text }
  let found = matchOffline({ ...searched, orderNo })
  // A team comes in with its leader, and orders of the visitor shop have numbers of their own.
  if (orderNo && found.count < qty) found = matchOffline({ ticketNo: orderNo })
  if (found.count) noteBooked(...entriesOf(method, found.group, hand))
  else unlisted.push({ time: performance.now(), note: () => noteEntry(method, text, hand, reply) })
}

/** Call it once a list is stored that was asked for at that time of the page's own clock, which nobody sets. */
export function noteUnlisted(askedAt: number): void {
  const since = unlisted.filter(({ time }) => time >= askedAt)
  unlisted = []
  for (const { note } of since) note()
}

/** Gives how many people a code lets in, and the uses that are left to them; nothing when the office must decide. */
export function checkOffline(
  method: CheckMethod,
  text: string,
  hand: Hand,
): { ticketTypeName: string; qty: number; left: number } | undefined {
  const field = SEARCHED[method]
  const searched = { ticketNo: '', certNo: '', phone: '', [field]: text }
  const { group } = matchOffline(searched)
  const [first] = group
  if (!first) {
    const read = { ...searched, [field]: text.slice(0, LONGEST[field]) }
    appendTx({ ...stamp(hand), txType: 'CHECK', method, ...read, matchResult: 'MISS' })
    return undefined
  }
  appendTx(...entriesOf(method, group, hand))
  const left = group.reduce((sum, ticket) => sum + usesLeft(ticket) - 1, 0)
  return { ticketTypeName: first.ticketTypeName ?? '', qty: group.length, left }
}
