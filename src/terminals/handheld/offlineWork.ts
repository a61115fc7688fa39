/* Sells and checks tickets without a network. */
import type { Id } from '@/core/records/common'
import type { VerifyResult } from '@/core/records/checks'
import {
  MAX_LENGTHS,
  type OfflineCheck,
  type OfflineSale,
  type OfflineTicket,
} from '@/core/records/offlineTickets'
import type { OrderCert } from '@/core/records/orders'
import { plainCertNo } from '@/core/lib/typed'
import { SALE_MODES } from '@/core/records/saleModes'
import { utcText } from '../shared/offlineTime'
import {
  appendTx,
  ticketCountToday,
  loadQuota,
  loadTx,
  matchOffline,
  newClientTxId,
  appendBooked,
  quotaLeft,
  usesLeft,
  type TicketSearch,
  type SoldType,
} from './handheldDb'
import { serviceNow } from '@/core/http/serviceClock'

const TICKET_NUMBER_DIGITS = 10

export interface SaleRequest {
  type: SoldType
  qty: number
  holder: OrderCert
}

/** The device and the user that a record belongs to. */
interface Origin {
  deviceId?: Id
  userId: number | null
}

/** The common fields of a new record. `index` is its position among records that are stored together. */
const newTxFields = ({ deviceId, userId }: Origin, index = 0) => {
  const now = serviceNow()
  const clientTxId = newClientTxId(deviceId, loadTx().length + index, now)
  return { clientTxId, occurredAt: utcText(now), userId }
}

const saleOf = ({ type, qty, holder }: SaleRequest, origin: Origin, ticketNo: string): OfflineSale => ({
  ...newTxFields(origin),
  txType: 'SELL',
  ticketTypeId: type.ticketTypeId,
  qty,
  certNo: holder.idNo,
  phone: holder.phone ?? '',
  ticketNo,
  certs: [holder],
  amountCent: type.priceCent * qty,
})

/** Stores an online sale, so that it counts towards the limit per ID number when the network fails later. */
export const recordOnlineSale = (request: SaleRequest, origin: Origin, orderNo: string): void =>
  appendBooked(saleOf(request, origin, orderNo))

/** Numbers of passports, permits and old ID cards are not longer than this. They have no check digit. */
const MAX_OTHER_LENGTH = 15

/** Whether a longer number is no valid ID number: 18 characters, the last being the check digit of ISO 7064, MOD 11-2. */
const isMistyped = (idNo: string): boolean =>
  idNo.length > MAX_OTHER_LENGTH &&
  (idNo.length !== 18 ||
    [...idNo].reduce((sum, digit) => (sum * 2 + (digit === 'X' ? 10 : Number(digit))) % 11, 0) !== 1)

/** Returns the ticket number, or the reason why nothing was sold. */
export function sellOffline(
  request: SaleRequest,
  origin: Origin,
): { ticketNo: string } | { refusal: string } {
  const { type, qty, holder } = request
  const { ticketTypeId, perCertLimit = SALE_MODES.COMMON.perCertLimit } = type
  const left = quotaLeft(loadQuota(), ticketTypeId)
  if (left !== undefined && left < qty) return { refusal: `离线票额不足（剩 ${left} 张）` }
  const { idNo } = holder
  // The service would reject such a sale at the upload, when the visitor has already paid for the ticket.
  if (isMistyped(idNo)) return { refusal: `证件号 ${idNo} 不正确，请核对` }
  if (idNo && ticketCountToday(idNo) + qty > perCertLimit) {
    return { refusal: `证件尾号 ${idNo.slice(-4)} 今天最多可购 ${perCertLimit} 张，已达上限` }
  }
  const ticketNo = `HH${String(serviceNow()).slice(-TICKET_NUMBER_DIGITS)}`
  try {
    appendTx(saleOf(request, origin, ticketNo))
    return { ticketNo }
  } catch {
    return { refusal: '本机存储写入失败，没有出票，请勿收款' }
  }
}

export type CheckMethod = OfflineCheck['method']

/** The field for the checked text, in a search as well as in a record. */
const FIELDS = { qrcode: 'ticketNo', idcard: 'certNo', phone: 'phone' } as const

/** The text of a scanned code can also be an ID number. */
const searchFor = (method: CheckMethod, text: string): TicketSearch =>
  method === 'qrcode' ? { ticketNo: text, certNo: plainCertNo(text) } : { [FIELDS[method]]: text }

const entriesOf = (method: CheckMethod, group: OfflineTicket[], origin: Origin): OfflineCheck[] =>
  group.map(({ ticketNo }, index) => ({
    ...newTxFields(origin, index),
    txType: 'CHECK',
    method,
    ticketNo,
    matchResult: 'HIT',
  }))

/**
 * Online entries whose tickets are missing in the stored list. If a pull is running, its list may contain the ticket,
 * but not yet the entry. `record` then repeats the search in the new list.
 */
let unlistedEntries: Array<{ time: number; record: () => void }> = []

/** Stores an online entry, so that the used ticket doesn't open the gate again when the network fails later. */
export function recordOnlineEntry(
  method: CheckMethod,
  text: string,
  origin: Origin,
  reply: VerifyResult,
): void {
  const { orderNo, qty = 1 } = reply
  let match = matchOffline({ ...searchFor(method, text), orderNo })
  // The leader's ID card lets in a whole team, and the list doesn't have the codes of the visitor shop. In both cases
  // the tickets are found by the order number in the response.
  if (orderNo && match.count < qty) match = matchOffline({ ticketNo: orderNo })
  if (match.count) {
    appendBooked(...entriesOf(method, match.group, origin))
  } else {
    unlistedEntries.push({
      time: performance.now(),
      record: () => recordOnlineEntry(method, text, origin, reply),
    })
  }
}

/**
 * Call this after a pulled list was stored. `requestedAt` is the time of its request by `performance.now()`, which
 * doesn't change when the clock is set.
 */
export function recordUnlistedEntries(requestedAt: number): void {
  const newEntries = unlistedEntries.filter(({ time }) => time >= requestedAt)
  unlistedEntries = []
  for (const { record } of newEntries) record()
}

/**
 * Checks a ticket in the stored list, and stores the result as a record. Returns the number of people to let in and
 * their remaining uses, or undefined if the ticket was not found and the office has to decide.
 */
export function checkOffline(
  method: CheckMethod,
  text: string,
  origin: Origin,
): { ticketTypeName: string; qty: number; left: number } | undefined {
  const { group } = matchOffline(searchFor(method, text))
  const [first] = group
  if (!first) {
    const field = FIELDS[method]
    const searched = { ticketNo: '', certNo: '', phone: '', [field]: text.slice(0, MAX_LENGTHS[field]) }
    appendTx({ ...newTxFields(origin), txType: 'CHECK', method, ...searched, matchResult: 'MISS' })
    return undefined
  }
  appendTx(...entriesOf(method, group, origin))
  const left = group.reduce((sum, ticket) => sum + usesLeft(ticket) - 1, 0)
  return { ticketTypeName: first.ticketTypeName ?? '', qty: group.length, left }
}
